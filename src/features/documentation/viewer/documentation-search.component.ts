import { Component, computed, inject, input } from '@angular/core';
import { LoginService } from '#api/contract/login';
import { AppRef } from '#ui/frame/contract/layout';
import type { PopupSettings } from '#ui/frame/contract/popup';
import { AppSearchComponent } from '#ui/frame/shared/app-search';
import { PopupAnchorDirective } from '#ui/frame/shared/popup-anchor';
import { openPage } from '#ui/frame/shared/web-page';
import { TooltipDirective } from '#ui/widgets/tooltip';
import { TranslatePipe } from '#ui/widgets/translate';
import { documentationTocApp } from '../contract/documentation-app';
import { DocumentationService } from '../contract/documentation-service';
import { chapterLink, chapterLinkPopup } from '../render/chapter-link-popup';
import type { DocumentationReader } from './reader';
import { DocumentationTocComponent } from './toc.component';

/** Stays above the handbook: the way back, the chapters, and the search. */
@Component({
  selector: 'documentation-search',
  imports: [
    AppSearchComponent,
    DocumentationTocComponent,
    PopupAnchorDirective,
    TooltipDirective,
    TranslatePipe,
  ],
  host: { class: 'line' },
  template: `
    @let searches = isNarrow() && app.searchActive();
    @if (reader().selectedFile() && !searches) {
      @for (button of buttons; track button.icon) {
        <button
          class="btn btn-icon btn-quiet"
          type="button"
          [disabled]="!button.enabled()"
          [attr.aria-label]="button.label | translate"
          [text-tooltip]="button.label | translate"
          (click)="button.click()"
        >
          <i [class]="'icon ' + button.icon" aria-hidden="true"></i>
        </button>
      }
      @if (!isNarrow()) {
        <strong class="cut">{{ reader().article()?.title }}</strong>
      } @else if (reader().toc().length) {
        <documentation-toc class="grow" compact [toc]="reader().toc()" [selected]="reader().selectedChapter()" (chapterOnClick)="reader().scrollToChapter($event)" />
      }
    }
    @if (reader().selectedFile() && !isNarrow()) {
      <div class="line push">
        <button
          class="btn btn-icon btn-quiet"
          type="button"
          [attr.aria-label]="'documentation.toc.open' | translate"
          [text-tooltip]="'documentation.toc.open' | translate"
          (click)="openToc()"
        >
          <i class="icon icon-chapters" aria-hidden="true"></i>
        </button>
        <button
          class="btn btn-icon btn-quiet"
          type="button"
          [attr.aria-label]="'documentation.permalink.topic' | translate"
          [text-tooltip]="'documentation.permalink.topic' | translate"
          [clickPopup]="permalinkSettings"
        >
          <i class="icon icon-link" aria-hidden="true"></i>
        </button>
        <button
          class="btn btn-icon btn-quiet"
          type="button"
          [attr.aria-label]="'documentation.print' | translate"
          [text-tooltip]="'documentation.print' | translate"
          (click)="printArticle()"
        >
          <i class="icon icon-print" aria-hidden="true"></i>
        </button>
        @if (service.dev) {
          <button class="btn btn-quiet" type="button" (click)="service.clear()">Reload</button>
        }
      </div>
    }
    <form class="line" [class.grow]="!reader().selectedFile() || searches" [class.push]="isNarrow()" (submit)="$event.preventDefault(); goOn()">
      <app-search class="grow" [app]="app" [fixed]="!isNarrow() || !reader().selectedFile()" [placeholder]="(reader().selectedFile() ? 'documentation.search.page' : 'documentation.search') | translate" />
      @if (isElsewhere()) {
        <button class="btn btn-quiet" type="submit">{{ 'documentation.search.all' | translate }}</button>
      } @else if (reader().term()) {
        <span class="num caption muted" role="status">{{ position() }}</span>
        <button class="btn btn-icon btn-quiet" type="button" [disabled]="!reader().matches.count()" [text-tooltip]="'documentation.match.previous' | translate" (click)="reader().matches.changeLocalSearchIndex(-1)">
          <i class="icon icon-up" aria-hidden="true"></i>
        </button>
        <button class="btn btn-icon btn-quiet" type="submit" [disabled]="!reader().matches.count()" [text-tooltip]="'documentation.match.next' | translate">
          <i class="icon icon-down" aria-hidden="true"></i>
        </button>
      }
    </form>
  `,
  styles: `
    :host { height: 100%; padding-inline: var(--space-3); background: var(--surface); border-bottom: 1px solid var(--border); }
    form { min-width: 0; }
  `,
})
export class DocumentationSearchComponent {
  readonly reader = input.required<DocumentationReader>();

  protected readonly app = inject(AppRef);
  protected readonly isNarrow = computed(() => this.app.visibleSize().width < 700);
  protected readonly position = computed(() => {
    const { matches, search } = this.reader();
    if (matches.count()) return `${matches.index() + 1} / ${matches.count()}`;
    // Topics are also found by words that don't stand in them.
    const found = search.searchPending() || search.articles().length || search.questions().length;
    return found ? '' : '0';
  });
  /** This topic doesn't have the word; another one may. */
  protected readonly isElsewhere = computed(() => {
    const { article, matches, term } = this.reader();
    return !!article() && !!term() && !matches.count();
  });

  protected readonly service = inject(DocumentationService);
  private readonly login = inject(LoginService);
  protected readonly permalinkSettings: PopupSettings = {
    info: () => ({
      type: chapterLinkPopup,
      settings: { url: chapterLink(this.login.baseUrl ?? '', this.reader().selectedFile() ?? '') },
    }),
  };

  protected goOn(): void {
    if (this.isElsewhere()) this.reader().searchAllTopics();
    else this.reader().matches.changeLocalSearchIndex(1);
  }

  protected openToc(): void {
    void this.app.layoutManager.openApp('RightBar', documentationTocApp.name, documentationTocApp);
  }

  /** On a page of its own, without anything around it. */
  protected printArticle(): void {
    openPage({ app: 'Docu', article: this.reader().selectedFile() ?? '', print: 'true' }, this.login.baseUrl);
  }

  protected readonly buttons = [
    {
      icon: 'icon-back',
      label: 'app.documentation.prev',
      enabled: () => this.reader().canGoBackInHistory(),
      click: () => this.reader().moveInHistory(true),
    },
    {
      icon: 'icon-next',
      label: 'app.documentation.next',
      enabled: () => this.reader().canGoForwardInHistory(),
      click: () => this.reader().moveInHistory(false),
    },
    {
      icon: 'icon-layout',
      label: 'app.documentation.overview',
      enabled: () => true,
      click: () => this.reader().backToOverview(),
    },
  ];
}
