import { inject, type Signal } from '@angular/core';
import { map, type Observable } from 'rxjs';
import { ApiClientService } from '#api/contract/api-client';
import type { DaoQueryResponse } from '#api/contract/entities';
import { latestOf } from '#ui/frame/contract/signals';

/** What a subscription has told last, in whichever session; ends with the component that asks. */
export function followRows<T extends object>(
  source: () => Observable<DaoQueryResponse>,
  type: abstract new (...args: never[]) => T,
): Signal<readonly T[] | undefined> {
  const answers = inject(ApiClientService).permanentSubscription(source);
  return latestOf(() =>
    answers.pipe(map(({ full = [] }) => full.filter((row): row is never => row instanceof type))),
  );
}
