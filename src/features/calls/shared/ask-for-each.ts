import { DestroyRef, effect, inject } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { defer } from 'rxjs';
import { askAgain } from '#api/contract/api-client';
import { getLogger } from '#foundation/contract/logging';

const log = getLogger('AskForEach');

/** Asks for what is wanted as soon as it is, and until it was answered once. Runs where `inject` works. */
export function askForEach(
  wanted: () => readonly number[],
  ask: (ids: readonly number[]) => Promise<void>,
): void {
  const asked = new Set<number>();
  const destroyRef = inject(DestroyRef);
  effect(() => {
    const unknown = [...new Set(wanted())].filter((id) => !asked.has(id));
    if (!unknown.length) return;
    for (const id of unknown) asked.add(id);
    defer(() => ask(unknown))
      .pipe(
        askAgain((error) => log.reason(`No answer about ${unknown.join()}`, error)()),
        takeUntilDestroyed(destroyRef),
      )
      .subscribe();
  });
}
