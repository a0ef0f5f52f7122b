import { inject, type Signal } from '@angular/core';
import type { HistoryCall } from '#api/messages/call-history';
import type { IDataEvent } from '#foundation/contract/events';
import { dataEvent, describeService, oneWay } from '#foundation/contract/messaging';
import { dataEventToSignal } from '#ui/frame/contract/signals';

/** How much waits for the user. */
export abstract class VoipMissedAndUnreadService {
  /** Missed calls, voice messages that nobody has heard, and new faxes. */
  abstract readonly onMissedAndUnread: IDataEvent<number>;
  /** These and the chat messages. */
  abstract readonly onAllWaiting: IDataEvent<number>;
  /** The server has refused to count, which is not the same as nothing. */
  abstract readonly isUnknown: IDataEvent<boolean>;
  /** Calls that began later are new. */
  abstract readonly onLastSeenCallDateChange: IDataEvent<Date>;
  /** The beginnings of later calls that the user has looked at one by one. */
  abstract readonly seenCalls: IDataEvent<ReadonlySet<number>>;
  /** The user has seen all calls up to this beginning, in milliseconds. */
  abstract updateLastSeenCallDate(startTime: number): void;
  /** These alone: older ones may still be waiting. */
  abstract markSeen(calls: readonly Pick<HistoryCall, 'startTime' | 'openTime'>[]): void;
}

export const missedAndUnreadDescription = describeService(VoipMissedAndUnreadService, 'missedAndUnread', {
  onMissedAndUnread: dataEvent(),
  onAllWaiting: dataEvent(),
  isUnknown: dataEvent(),
  onLastSeenCallDateChange: dataEvent(),
  seenCalls: dataEvent(),
  updateLastSeenCallDate: oneWay(),
  markSeen: oneWay(),
});

/** For the ways that lead to the calls. */
export function countMissedAndUnread(): Signal<number> {
  return dataEventToSignal(inject(VoipMissedAndUnreadService).onMissedAndUnread, { initialValue: 0 });
}
