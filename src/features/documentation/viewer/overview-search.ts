import { effect, inject, type Signal, signal, untracked } from '@angular/core';
import { systemClock } from '#foundation/clock';
import { environment } from '#foundation/contract/client';
import { getLogger } from '#foundation/contract/logging';
import { DocumentationService, type DocuSearchResult, type FaqItem } from '../contract/documentation-service';

const log = getLogger('DocumentationComponent');

const typingMsecs = 250;
const longMsecs = 500;

/** With so many topics, a longer term is of more help than a longer list. */
export const searchMaxResultsCount = 20;
const maxMatches = 200;
const maxQuestions = 50;

/** Searches the whole handbook for what is being typed; results show while it still searches. */
export class OverviewSearch {
  readonly articles = signal<readonly DocuSearchResult[]>([]);
  readonly questions = signal<readonly FaqItem[]>([]);
  readonly searchPending = signal(false);
  /** Only then it is worth saying. */
  readonly searchPendingLong = signal(false);

  constructor(term: Signal<string>) {
    const service = inject(DocumentationService);
    effect((onCleanup) => {
      const wanted = term();
      untracked(() => this.reset(!!wanted));
      if (!wanted) return;
      let stop = systemClock.after(typingMsecs, () => {
        stop = this.run(service, wanted);
      });
      onCleanup(() => stop());
    });
  }

  private reset(pending: boolean): void {
    this.articles.set([]);
    this.questions.set([]);
    this.searchPending.set(pending);
    this.searchPendingLong.set(false);
  }

  private run(service: DocumentationService, term: string): () => void {
    const stopTimer = systemClock.after(longMsecs, () => this.searchPendingLong.set(this.searchPending()));
    let running = 2;
    const complete = () => {
      running--;
      if (running) return;
      this.searchPending.set(false);
      this.searchPendingLong.set(false);
    };
    const error = (where: string) => (reason: unknown) => {
      const options = { logErrorAsWarn: environment.production };
      log.reason(`Error during ${where} search for '${term}'`, reason, options)();
      complete();
    };
    const articles = service.search(term, maxMatches).subscribe({
      next: (found) => this.articles.update((all) => [...all, found]),
      error: error('article'),
      complete,
    });
    const questions = service.searchInFaq(term, maxQuestions).subscribe({
      next: (found) => this.questions.update((all) => [...all, ...found]),
      error: error('FAQ'),
      complete,
    });
    return () => {
      stopTimer();
      articles.unsubscribe();
      questions.unsubscribe();
    };
  }
}
