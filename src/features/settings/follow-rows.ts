import { DestroyRef, inject, type Signal, signal } from '@angular/core';
import type { Observable } from 'rxjs';
import { ApiClientService, askAgain } from '#api/contract/api-client';
import type { DaoQueryResponse } from '#api/contract/entities';
import { getLogger } from '#foundation/contract/logging';

const log = getLogger('Settings');

/** What a subscription has told last, in whichever session; ends with the component that asks. */
export function followRows<T extends object>(
  source: () => Observable<DaoQueryResponse>,
  type: abstract new (...args: never[]) => T,
): Signal<readonly T[] | undefined> {
  const rows = signal<readonly T[] | undefined>(undefined);
  const answers = inject(ApiClientService).permanentSubscription(source);
  const reading = answers
    .pipe(askAgain((error) => log.reason('Reading a list', error)()))
    .subscribe(({ full = [] }) => rows.set(full.filter((row): row is never => row instanceof type)));
  inject(DestroyRef).onDestroy(() => reading.unsubscribe());
  return rows;
}
