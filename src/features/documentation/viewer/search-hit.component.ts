import { Component, input, output } from '@angular/core';
import type { DocuSearchResult } from '../contract/documentation-service';
import type { MarkdownNode } from '../contract/markdown';
import { MarkdownBlockComponent } from '../render/markdown-block.component';
import { DocuPreviewComponent } from '../shared/docu-preview.component';

/** A topic that holds the search term, and the places where it stands. */
@Component({
  selector: 'docu-search-hit',
  imports: [DocuPreviewComponent, MarkdownBlockComponent],
  template: `
    <docu-preview [entry]="result().documentationEntry" [searchTerm]="searchTerm()" (openFile)="openFile.emit($event)" />
    <div class="stack">
      @for (node of result().nodes; track $index) {
        <article
          md-block
          [markdownRoot]="{ children: [node] }"
          [searchTerm]="searchTerm()"
          (click)="openNode.emit(node)"
        ></article>
      }
    </div>
  `,
  styles: `
    :host { display: grid; grid-template-columns: minmax(14rem, 1fr) minmax(0, 2.2fr); gap: var(--space-3); padding-block: var(--space-3); border-bottom: 1px solid var(--border); }
    @container (max-width: 700px) { :host { grid-template-columns: minmax(0, 1fr); } }
    article { max-width: var(--page); padding: var(--space-2) var(--space-3); border-radius: var(--radius-s); cursor: pointer; }
    article:hover { background: var(--hover); }
  `,
})
export class DocuSearchHitComponent {
  readonly result = input.required<DocuSearchResult>();
  readonly searchTerm = input.required<string>();
  readonly openFile = output<string>();
  readonly openNode = output<MarkdownNode>();
}
