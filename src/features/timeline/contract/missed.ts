import { computed, inject, type Signal } from '@angular/core';
import type { HistoryCall } from '#api/messages/call-history';
import type { IDataEvent } from '#foundation/contract/events';
import { dataEventToSignal } from '#ui/frame/contract/signals';

/** How much waits for the user. */
export interface MissedAndUnread {
  readonly calls: number;
  readonly voiceBoxMessages: number;
  readonly faxMessages: number;
}

/** What the user has not seen yet of the calls to them. */
export abstract class VoipMissedAndUnreadService {
  abstract readonly onMissedAndUnread: IDataEvent<MissedAndUnread>;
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

/** For the ways that lead to the calls. */
export function countMissedCalls(): Signal<number> {
  const waiting = dataEventToSignal(inject(VoipMissedAndUnreadService).onMissedAndUnread);
  return computed(() => waiting()?.calls ?? 0);
}
