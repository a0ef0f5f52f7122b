import type { Call } from '#features/calls/contract/call-model';
import type { IDataEvent } from '#foundation/contract/events';
import type { AppNotification } from '#ui/frame/contract/notification';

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
