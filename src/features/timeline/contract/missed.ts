import { computed, inject, type Signal } from '@angular/core';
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
  /** The user has seen all calls up to this beginning, in milliseconds. */
  abstract updateLastSeenCallDate(startTime: number): void;
}

/** For the ways that lead to the calls. */
export function countMissedCalls(): Signal<number> {
  const waiting = dataEventToSignal(inject(VoipMissedAndUnreadService).onMissedAndUnread);
  return computed(() => waiting()?.calls ?? 0);
}
