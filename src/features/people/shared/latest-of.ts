import { effect, type Signal, signal, untracked } from '@angular/core';
import type { Observable } from 'rxjs';

/** The latest value of a stream, which is chosen anew whenever a signal that `choose` reads has changed. */
export function latestOf<T>(choose: () => Observable<T> | undefined): Signal<T | undefined> {
  const latest = signal<T | undefined>(undefined);
  effect((onCleanup) => {
    const stream = choose();
    untracked(() => {
      latest.set(undefined);
      // A stream that fails leaves its last value on the screen.
      const running = stream?.subscribe({ next: (value) => latest.set(value), error: () => {} });
      onCleanup(() => running?.unsubscribe());
    });
  });
  return latest.asReadonly();
}
