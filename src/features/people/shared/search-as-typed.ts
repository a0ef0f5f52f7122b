import { computed, effect, resource, type Signal, signal } from '@angular/core';
import { PromiseHelper } from '#foundation/contract/promises';

/** People go on typing. */
const pauseMsecs = 150;

/** What is in a field each time its writer pauses, for whatever would keep the next letter from appearing at once. */
export function afterPause(text: () => string): Signal<string> {
  const paused = signal(text());
  effect((onCleanup) => {
    const now = text();
    const timer = setTimeout(() => paused.set(now), pauseMsecs);
    onCleanup(() => clearTimeout(timer));
  });
  return paused.asReadonly();
}

export interface TypedSearch<T> {
  readonly items: Signal<readonly T[]>;
  readonly isLoading: Signal<boolean>;
  /** Whoever was not allowed to look has not found that nobody is there. */
  readonly isRefused: Signal<boolean>;
}

/** What is found for the words in a field, each time their writer pauses; nothing without words. */
export function searchAsTyped<Words extends string | object, T>(
  words: () => Words | undefined,
  find: (words: Words) => Promise<readonly T[]>,
): TypedSearch<T> {
  const found = resource({
    params: words,
    loader: async ({ params, abortSignal }) => {
      await PromiseHelper.delay(pauseMsecs);
      return abortSignal.aborted ? [] : find(params);
    },
  });
  return {
    items: computed(() => (found.hasValue() ? found.value() : [])),
    isLoading: found.isLoading,
    isRefused: computed(() => found.status() === 'error'),
  };
}
