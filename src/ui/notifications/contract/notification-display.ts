import { inject, type Signal } from '@angular/core';
import type { IDataEvent } from '../../../foundation/contract/events';
import type { Call } from '../../calls/contract/call-model';
import { dataEventToSignal } from '../../shell/contract/signals';
import type { AppNotification } from './notification';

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

export const displayedHere = (): Signal<Displayed> =>
  dataEventToSignal(inject(NotificationDisplayService).onChange, { initialValue: nothingDisplayed });
