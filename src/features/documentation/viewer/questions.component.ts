import { Component, input, output } from '@angular/core';
import type { FaqItem } from '../contract/documentation-service';
import { GlossaryHtmlDirective } from '../render/glossary-html';

/** Questions that open to their answers. */
@Component({
  selector: 'docu-questions',
  imports: [GlossaryHtmlDirective],
  template: `
    @for (item of questions(); track item.title) {
      <details>
        <summary [glossary-html]="item.titleHtml ?? ''"></summary>
        <p [glossary-html]="item.descriptionHtml ?? ''"></p>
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
  readonly openFile = output<string>();
}
