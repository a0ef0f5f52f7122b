import type { TimelineEntry } from './entries';
import type { TimelineQuickFilter } from './filter';

/** All entries of one thing, such as a message with its files; they never get apart. The first one gives the date. */
export type EntryBundle = readonly TimelineEntry[];

/** How far a source is with what it was asked. */
export interface SourceProgress {
  readonly loading: boolean;
  /** Older entries can be asked for. */
  readonly haveMore: boolean;
  readonly waitingForFirstServerResponse: boolean;
  /** The last request came to nothing; the next one asks again. */
  readonly failed: boolean;
}

export interface SourceState extends SourceProgress {
  readonly bundles: readonly EntryBundle[];
}

/** What a source has told, whatever it is doing now. */
export type SourceContent = Pick<SourceState, 'haveMore' | 'bundles'>;

/** The timeline that a source works for. */
export interface TimelineReceiver {
  readonly subscriptionId: number;
  readonly filter: TimelineQuickFilter;
  /** Replaces what the source has told before. */
  data(serviceId: string, state: SourceState): void;
}

/** What a source does for one timeline. */
export interface TimelineEntrySubscription {
  isEnabled(filter: TimelineQuickFilter): boolean;
  /** Called with each new filter; a larger `historyCount` asks for older entries. */
  request(filter: TimelineQuickFilter): void;
  /** No more is loaded, however much there is. */
  readonly capacityLimitReached: boolean;
  onDestroy(): void;
}

/** Knows one kind of history, such as that of the calls. */
export interface TimelineEntryService {
  readonly serviceId: string;
  relevantFor(filter: TimelineQuickFilter): boolean;
  /** Nothing when it can't serve this user. */
  subscribe(timeline: TimelineReceiver): TimelineEntrySubscription | undefined;
}

/** The chat's part of every timeline; the chat provides it. */
export abstract class ChatTimelineEntryService implements TimelineEntryService {
  abstract readonly serviceId: string;
  abstract relevantFor(filter: TimelineQuickFilter): boolean;
  abstract subscribe(timeline: TimelineReceiver): TimelineEntrySubscription | undefined;
}
