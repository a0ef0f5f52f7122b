import { Component, input } from '@angular/core';
import { TranslatePipe } from '#ui/widgets/translate';
import { searchMaxResultsCount } from './overview-search';
import { QuestionsComponent } from './questions.component';
import type { DocumentationReader } from './reader';
import { DocuSearchHitComponent } from './search-hit.component';

/** Topics and questions in which the search term stands. */
@Component({
  selector: 'docu-search-results',
  imports: [DocuSearchHitComponent, QuestionsComponent, TranslatePipe],
  template: `
    @let search = reader().search;
    @for (hit of search.articles(); track hit.documentationEntry.file) {
      <docu-search-hit class="hit" [result]="hit" [searchTerm]="reader().term()" (openFile)="reader().open($event)" (openNode)="reader().openAt(hit.documentationEntry.file, $event)" />
    }
    @if (search.questions().length) {
      <h2 class="heading">{{ 'documentation.faq' | translate }}</h2>
      <docu-questions [questions]="search.questions()" [searchTerm]="reader().term()" (openFile)="reader().open($event)" />
    }
    @if (search.articles().length >= searchMaxResultsCount) {
      <p class="muted">{{ 'documentation.search.more' | translate }}</p>
    }
    @if (search.searchPendingLong()) {
      <div class="empty"><span class="spinner" role="status" [attr.aria-label]="'generic.loading' | translate"></span></div>
    } @else if (!search.searchPending() && !search.articles().length && !search.questions().length) {
      <p class="empty muted" role="status">{{ 'generic.noResults' | translate }}</p>
    }
  `,
  styles: `
    :host { display: block; max-width: 68rem; margin-inline: auto; }
    .heading { margin-top: var(--space-5); }
  `,
})
export class SearchResultsComponent {
  readonly reader = input.required<DocumentationReader>();
  protected readonly searchMaxResultsCount = searchMaxResultsCount;
}
