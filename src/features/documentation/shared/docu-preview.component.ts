import { Component, computed, effect, inject, input, output, signal } from '@angular/core';
import { SanitizePipe } from '#ui/widgets/sanitize';
import {
  type ArticleFrontmatter,
  type DocuEntry,
  DocumentationService,
} from '../contract/documentation-service';
import { markMatches } from '../markdown/text';
import { GlossaryHtmlDirective } from '../render/glossary-html';

/** A topic in short: what it is about, and a way into it. */
@Component({
  selector: 'docu-preview',
  imports: [GlossaryHtmlDirective, SanitizePipe],
  host: { class: 'row' },
  template: `
    <i [class]="'icon icon-l ' + (about()?.iconClass || 'icon-help')" [class.awaited]="!arrived()" aria-hidden="true"></i>
    <button class="row-main" type="button" (click)="openFile.emit(entry().file)">
      @if (searchTerm()) {
        <span class="row-name" [innerHTML]="title() | sanitize: 'html'"></span>
      } @else {
        <span class="row-name" [glossary-html]="title()"></span>
      }
      <small [glossary-html]="about()?.descriptionHtml ?? ''"></small>
    </button>
  `,
  styles: `
    :host { align-items: start; padding: var(--space-3); }
    .icon { margin-top: 0.1em; color: var(--text-muted); }
    /* Keeps its place, so that nothing changes or moves when the topic arrives. */
    .awaited { visibility: hidden; }
    small { min-height: 1lh; white-space: normal; }
  `,
})
export class DocuPreviewComponent {
  readonly entry = input.required<DocuEntry>();
  /** Stands out in the title. */
  readonly searchTerm = input('');
  readonly openFile = output<string>();

  protected readonly arrived = signal(false);
  protected readonly about = signal<ArticleFrontmatter | undefined>(undefined);

  protected readonly title = computed(() => {
    const { name } = this.entry();
    return markMatches(this.about()?.titleHtml || name, this.searchTerm());
  });

  constructor() {
    const service = inject(DocumentationService);
    effect(() => {
      const { file } = this.entry();
      void service.frontmatter(file).then(([about]) => {
        if (file !== this.entry().file) return;
        this.about.set(about);
        this.arrived.set(true);
      });
    });
  }
}
