import type { Observable } from 'rxjs';
import type { ISettableDataEvent } from '#foundation/contract/events';
import type { PersonRef, TimelineEntry } from './entries';
import type { TimelineQuickFilter } from './filter';
import type { SourceProgress } from './sources';

/** Entries in a row from the same person, the oldest first. */
export interface TimelineEntryGroup {
  /** The same for the same first entry. */
  readonly id: string;
  readonly date: Date;
  readonly jid?: string;
  readonly personPresence?: PersonRef;
  readonly targetPersonPresence?: PersonRef;
  /** Shown while nothing better is known of the person. */
  readonly displayText?: string;
  readonly entries: readonly TimelineEntry[];
}

/** A day. */
export interface TimelineContainer {
  readonly id: string;
  /** The day's beginning. */
  readonly date: Date;
  /** The oldest first. */
  readonly groups: readonly TimelineEntryGroup[];
}

/** A state of a timeline. */
export interface TimelineCacheResult {
  /** As it was when somebody last looked; the server has not answered yet. */
  readonly cacheResult: boolean;
  readonly loading: boolean;
  readonly haveMore: boolean;
  readonly waitingForFirstServerResponse: boolean;
  /** The oldest first. */
  readonly values: readonly TimelineContainer[];
  /** They answer the filter before, as nothing is known of the new one yet. */
  readonly outdated?: boolean;
  /** Sources that load no more, however much there is. */
  readonly capacityLimitReached: ReadonlySet<string>;
  /** Those that have a part in it; each tells what it knows as soon as it knows it. */
  readonly sources: ReadonlyMap<string, SourceProgress>;
}

export interface TimelineSubscription {
  readonly filter: TimelineQuickFilter;
  /** The present state at once, and each change. */
  readonly results: Observable<TimelineCacheResult>;
  unsubscribe(): void;
}

/** Makes one list out of chat, calls and faxes. */
export abstract class TimelineService {
  abstract subscription(filter: TimelineQuickFilter): TimelineSubscription;
  /** Also asks for older entries, by a larger `historyCount`. */
  abstract updateSubscription(subscription: TimelineSubscription, filter: TimelineQuickFilter): void;

  /** The own timeline shows the own calls. */
  abstract readonly ownTimelineOwnCallsActive: ISettableDataEvent<boolean>;
  abstract readonly groupTimelineShowJoinLeaveMessagesActive: ISettableDataEvent<boolean>;
  /** Calls name only the other side, not everybody on their way. */
  abstract readonly shortCallParticipantsInTimeline: ISettableDataEvent<boolean>;
  /** The history of the own calls also names the line that was called. */
  abstract readonly alwaysShowTargetRouteInPersonalCallHistory: ISettableDataEvent<boolean>;
}
