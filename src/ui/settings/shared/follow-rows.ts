import { DestroyRef, inject, type Signal, signal } from '@angular/core';
import type { Observable } from 'rxjs';
import type { DaoQueryResponse } from '../../../api/contract/entities';
import { getLogger } from '../../../foundation/contract/logging';

const log = getLogger('Settings');

/** What a subscription has told last; ends with the component that asks. */
export function followRows<T extends object>(
  answers: Observable<DaoQueryResponse>,
  type: abstract new (...args: never[]) => T,
): Signal<readonly T[] | undefined> {
  const rows = signal<readonly T[] | undefined>(undefined);
  const reading = answers.subscribe({
    next: ({ full = [] }) => rows.set(full.filter((row): row is never => row instanceof type)),
    error: (error) => log.reason(type.name, error)(),
  });
  inject(DestroyRef).onDestroy(() => reading.unsubscribe());
  return rows;
}
