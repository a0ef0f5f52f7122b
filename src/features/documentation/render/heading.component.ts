import { NgTemplateOutlet } from '@angular/common';
import { Component, computed, inject, input, output } from '@angular/core';
import type { Heading } from 'mdast';
import { LoginService } from '#api/contract/login';
import type { PopupSettings } from '#ui/frame/contract/popup';
import { PopupAnchorDirective } from '#ui/frame/shared/popup-anchor';
import { TooltipDirective } from '#ui/widgets/tooltip';
import { TranslatePipe } from '#ui/widgets/translate';
import { DocumentationService } from '../contract/documentation-service';
import { chapterLink, chapterLinkPopup } from './chapter-link-popup';
import { MarkdownInlineComponent, type MarkdownNavigateEvent } from './markdown-inline.component';

/** A chapter's heading, with a link that can be sent to others. */
@Component({
  selector: 'docu-heading',
  imports: [MarkdownInlineComponent, NgTemplateOutlet, PopupAnchorDirective, TooltipDirective, TranslatePipe],
  template: `
    <ng-template #content>
      <span [md-inline]="heading()" [md-inline-searchTerm]="searchTerm()" (navigate)="navigate.emit($event)"></span>
      @if (popup(); as link) {
        <button
          class="btn btn-icon btn-quiet btn-s"
          type="button"
          [attr.aria-label]="'documentation.permalink' | translate"
          [text-tooltip]="'documentation.permalink' | translate"
          [clickPopup]="link"
        >
          <i class="icon icon-link" aria-hidden="true"></i>
        </button>
      }
    </ng-template>
    @switch (heading().depth) {
      @case (1) {
        <h1 class="documentationHeader display" [id]="id()" [attr.data-line]="line()"><ng-container [ngTemplateOutlet]="content" /></h1>
      }
      @case (2) {
        <h2 class="documentationHeader heading" [id]="id()" [attr.data-line]="line()"><ng-container [ngTemplateOutlet]="content" /></h2>
      }
      @case (3) {
        <h3 class="documentationHeader title" [id]="id()" [attr.data-line]="line()"><ng-container [ngTemplateOutlet]="content" /></h3>
      }
      @case (4) {
        <h4 class="documentationHeader" [id]="id()" [attr.data-line]="line()"><ng-container [ngTemplateOutlet]="content" /></h4>
      }
      @case (5) {
        <h5 class="documentationHeader" [id]="id()" [attr.data-line]="line()"><ng-container [ngTemplateOutlet]="content" /></h5>
      }
      @case (6) {
        <h6 class="documentationHeader" [id]="id()" [attr.data-line]="line()"><ng-container [ngTemplateOutlet]="content" /></h6>
      }
    }
  `,
  styles: `
    :host { display: block; margin-block: 1.75em 0.5em; scroll-margin-top: var(--space-4); }
    .documentationHeader { scroll-margin-top: var(--space-4); }
    :is(h4, h5, h6) { font-weight: var(--weight-strong); }
    .btn { margin-inline-start: var(--space-1); vertical-align: middle; }
    @media (hover: hover) {
      :host:not(:hover) .btn:not(:focus-visible, [aria-expanded="true"]) { opacity: 0; }
    }
  `,
})
export class DocuHeadingComponent {
  readonly heading = input.required<Heading>();
  readonly searchTerm = input<string>();
  /** The topic's file; search results have none, and no links of their own. */
  readonly file = input<string>();
  readonly navigate = output<MarkdownNavigateEvent>();

  private readonly service = inject(DocumentationService);
  private readonly login = inject(LoginService);
  protected readonly id = computed(() => `chapter_${this.service.getChapterMark(this.heading())}`);
  protected readonly line = computed(() => this.heading().position?.start.line);
  protected readonly popup = computed((): PopupSettings | undefined => {
    const [file, id] = [this.file(), this.id()];
    if (!file) return undefined;
    return {
      info: () => ({
        type: chapterLinkPopup,
        settings: { url: chapterLink(this.login.baseUrl ?? '', file, id) },
      }),
    };
  });
}
