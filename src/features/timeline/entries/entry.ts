export type TimelineEntryType =
  | 'Document'
  | 'Chat'
  | 'IncomingChatInvite'
  | 'ChatRoomMessage'
  | 'ChatLink'
  | 'ChatLinkGroup'
  | 'ChatRoomInvite'
  | 'Call'
  | 'Task'
  | 'Event'
  | 'OutgoingFax';

/** Somebody, by chat address or by contact; one of them is enough. */
export interface PersonRef {
  readonly jid?: string;
  readonly personId?: number;
}

/** Who an entry is from. Entries in a row from the same person share one avatar and one name. */
export interface TimelineGroupInfo {
  readonly personPresence?: PersonRef;
  /** The other side of a conversation between two. */
  readonly targetPersonPresence?: PersonRef;
  readonly jid?: string;
  readonly personId?: number;
  readonly displayJid?: string;
  /** Shown while nothing better is known of the person. */
  readonly displayText?: string;
}

/** The stored form; contents are plain data. */
export interface EntryJson {
  readonly type: TimelineEntryType;
  readonly referenceId: string;
  /** Milliseconds; 0 without a date. */
  readonly date: number;
  readonly [field: string]: unknown;
}

/** One thing that happened. Entries are values: nobody changes one. */
export abstract class TimelineEntry<Content = unknown> {
  abstract readonly type: TimelineEntryType;

  constructor(
    /** The same for the same thing, however often its entry is made anew. */
    readonly referenceId: string,
    readonly date: Date | undefined,
    readonly content: NonNullable<Content>,
  ) {
    if (content === undefined || content === null) {
      throw new Error('Timeline entries without content are not allowed');
    }
  }

  get groupInfo(): TimelineGroupInfo | undefined {
    return undefined;
  }
  get roomJid(): string | undefined {
    return undefined;
  }
  get senderJid(): string | undefined {
    return undefined;
  }
  get targetJid(): string | undefined {
    return undefined;
  }
  get isCall(): boolean {
    return false;
  }

  toJson(): EntryJson {
    return { ...this.parentToJson(), content: this.content };
  }

  protected parentToJson(): EntryJson {
    const { type, referenceId, date } = this;
    return { type, referenceId, date: date?.getTime() ?? 0 };
  }
}

export const dateFromJson = ({ date }: EntryJson): Date | undefined =>
  date > 0 ? new Date(date) : undefined;
