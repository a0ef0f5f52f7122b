import { computed, inject, type Signal } from '@angular/core';
import type { Call } from '#features/calls/contract/call-model';
import { exampleEvents } from '#features/tour/shared/examples';
import type { IDataEvent } from '#foundation/contract/events';
import type { AppNotification } from '#ui/frame/contract/notification';
import { dataEventToSignal } from '#ui/frame/contract/signals';

/** Calls go before notifications; the rest waits until there is room. */
export interface Displayed {
  readonly calls: readonly Call[];
  readonly conferences: ReadonlyMap<string, readonly Call[]>;
  readonly notifications: readonly AppNotification[];
}

export const nothingDisplayed: Displayed = { calls: [], conferences: new Map(), notifications: [] };

/** What this window tells of calls and notifications, by the wishes of the user and of the administrators. */
export abstract class NotificationDisplayService {
  abstract readonly onChange: IDataEvent<Displayed>;
}

/** With an example of each, while the tour speaks of them. */
export function displayedHere(): Signal<Displayed> {
  const source = inject(NotificationDisplayService).onChange;
  const displayed = dataEventToSignal(source, { initialValue: nothingDisplayed });
  const example = exampleEvents();
  return computed(() => {
    const { calls, notifications, conferences } = displayed();
    const shown = example();
    if (!shown) return displayed();
    return {
      calls: [...calls, shown.call],
      notifications: [...notifications, ...shown.notifications],
      conferences,
    };
  });
}
