import { Component, input, output } from '@angular/core';
import type { FaqItem } from '../contract/documentation-service';
import { markMatches } from '../markdown/text';
import { GlossaryHtmlDirective } from '../render/glossary-html';

/** Questions that open to their answers; an answer that holds what was searched for is open. */
@Component({
  selector: 'docu-questions',
  imports: [GlossaryHtmlDirective],
  template: `
    @for (item of questions(); track item.title) {
      @let title = item.titleHtml ?? '';
      @let answer = item.descriptionHtml ?? '';
      @let marked = markMatches(answer, searchTerm());
      <details [open]="marked !== answer">
        <summary [glossary-html]="markMatches(title, searchTerm())"></summary>
        <p [glossary-html]="marked"></p>
        @for (file of item.relatedFiles; track file.file) {
          <button class="link" type="button" (click)="openFile.emit(file.file)">{{ file.name }}</button>
          @if (!$last) {, }
        }
      </details>
    }
  `,
  styles: `
    details { padding: var(--space-3) 0; border-bottom: 1px solid var(--border); }
    summary { font-weight: 560; cursor: pointer; }
    p { margin-block: var(--space-2); line-height: 1.6; }
  `,
})
export class QuestionsComponent {
  readonly questions = input.required<readonly FaqItem[]>();
  readonly searchTerm = input('');
  readonly openFile = output<string>();

  protected readonly markMatches = markMatches;
}
