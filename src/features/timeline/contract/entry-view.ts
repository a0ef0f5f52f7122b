import type { Signal, Type } from '@angular/core';
import type { MessageBoxInfo } from '#features/chat/contract/message-box';
import type { Remover } from '#foundation/contract/events';
import type { StickyDecorator } from '#ui/frame/contract/layout';
import type { TimelineEntry, TimelineEntryType } from './entries';

/**
 * What draws one kind of entry: a component with the input `timelineEntry`. The list around it draws the day, the
 * avatar and the name of whoever the entry is from, and measures it, so its height may change at any time. It can
 * `inject(TimelineEntryListInteractions)`.
 */
export type EntryViews = Readonly<Partial<Record<TimelineEntryType, Type<unknown>>>>;

/** The list that an entry stands in. */
export abstract class TimelineEntryListInteractions {
  /** The timeline is about this person or room; nothing in the own timeline. */
  abstract readonly jid: Signal<string | undefined>;
  abstract readonly personId: Signal<number | undefined>;
  abstract readonly groupChat: Signal<boolean>;
  abstract readonly ownTimeline: Signal<boolean>;
  /** The user may delete what others wrote. */
  abstract readonly chatRoomDeleteAllowed: Signal<boolean>;
  abstract readonly unreadStableIds: Signal<ReadonlySet<string>>;
  /** The time of the last message that somebody has read, and with it all before, by their lower-case address. */
  abstract readonly readUntil: Signal<ReadonlyMap<string, number>>;

  /** The reference ids of the entries that the user has marked. */
  abstract readonly flagged: Signal<ReadonlySet<string>>;

  /** Marks an entry for the user alone, or takes the mark away. */
  abstract toggleFlag(referenceId: string): void;
  /** Lets the entry stand out until the answer is called. */
  abstract highlightReferenceId(referenceId: string): Remover;
  abstract scrollToReferenceId(referenceId: string): void;
  /** Lets the user choose several entries to delete, beginning with this one. */
  abstract startMultiDelete(entry: TimelineEntry): void;
}

/** Makes the footer of a timeline's app; its component can inject the app's `AppRef`. */
export type MessageBoxFactory = (info: MessageBoxInfo) => StickyDecorator;
