import { Observable } from 'rxjs';
import type { ChatMessage, ChatMessageDeleted, ChatMessageMarkRead } from '#api/messages/chat-messages';
import type { LocalCacheService } from '#features/people/shared/local-cache-service';
import { DataEventDispatcher, EventDispatcher } from '#foundation/contract/events';
import { JidHelper } from '#foundation/contract/jids';
import { getLogger } from '#foundation/contract/logging';
import {
  type ChatMessageData,
  equalsById,
  getTimelineJid,
  hasContent,
  isForOwnMessage,
  isIdMatch,
  isReactionNotice,
  isRoomMessage,
  senderJid,
} from '../contract/chat-message';

const log = getLogger('UnreadMessages');

export interface ReadUpTo {
  readonly jid: string;
  readonly stableId?: string;
  readonly date: number;
}

interface Surroundings {
  readonly ownJid: () => string | undefined;
  /** Somebody looks at the window; only then a message can have been read. */
  readonly attended: () => boolean;
  readonly tellServer: (position: ReadUpTo) => void;
  readonly reportCount: () => void;
  readonly cache?: LocalCacheService;
}

interface StoredPositions {
  readonly sequence: number;
  readonly since: number;
  readonly positions: readonly (readonly [jid: string, date: number])[];
  readonly readAhead: readonly ReadUpTo[];
  readonly untold: readonly ReadUpTo[];
}

const cacheKey = 'markRead';
/** Notices have no ids. */
const isSame = (a: ReadUpTo, b: ChatMessageData) =>
  a.stableId || b.stableId ? a.stableId === b.stableId : a.date === b.date;

/** The messages, and those who have reacted to the user's own: it may be their answer, unless they took it back. */
function countNews(list: readonly ChatMessage[], ownJid: string | undefined): number {
  const notices = list.filter(isReactionNotice);
  const reactions = notices
    .filter((notice) => isForOwnMessage(notice, ownJid))
    .map((notice) => [`${notice.replyToStableId} ${senderJid(notice)}`, notice.messageType] as const);
  const standing = [...new Map(reactions).values()].filter((type) => type === 'ReactionsAdded');
  return list.length - notices.length + standing.length;
}

const isPosition = (stored: unknown) => Array.isArray(stored) && typeof stored[1] === 'number';
const isMessage = (stored: unknown) => typeof (stored as ReadUpTo | null)?.date === 'number';

/** What the user has not read yet, each message once and in the order of time, by the lower-case address of its conversation. */
export class UnreadMessages {
  readonly onChange = new EventDispatcher<string>();
  readonly onMarkRead = new EventDispatcher<{ readonly jid: string; readonly date: number }>();
  readonly total = new DataEventDispatcher(0);
  readonly inRooms = new DataEventDispatcher(0);
  readonly direct = new DataEventDispatcher(0);
  /** The last position that the server has told. */
  lastSequenceNumber = 0;

  private readonly lists = new Map<string, readonly ChatMessage[]>();
  private readonly positions: Map<string, number>;
  private readSince: number;
  /** Received before it was known what the user has read. */
  private undecided: ChatMessage[] | undefined = [];
  /** Read while something older is not, so that the server cannot know. */
  private readAhead: readonly ReadUpTo[];
  /** The server has not confirmed that it knows. */
  private untold: readonly ReadUpTo[];
  /** Seen by nobody yet, although they are on the screen. */
  private notSeen: ChatMessageData[] = [];

  constructor(private readonly surroundings: Surroundings) {
    const stored = surroundings.cache?.read<StoredPositions>(cacheKey, {
      positions: isPosition,
      readAhead: isMessage,
      untold: isMessage,
    });
    this.lastSequenceNumber = stored?.sequence ?? 0;
    this.readSince = stored?.since ?? 0;
    this.positions = new Map(stored?.positions);
    this.readAhead = stored?.readAhead ?? [];
    this.untold = stored?.untold ?? [];
  }

  get positionsKnown(): boolean {
    return !this.undecided;
  }

  get(jid: string): readonly ChatMessage[] {
    return this.lists.get(JidHelper.getBareJidLowerCase(jid)) ?? [];
  }

  count(jid: string): number {
    return countNews(this.get(jid), this.surroundings.ownJid());
  }

  observe(jid: string): Observable<readonly ChatMessage[]> {
    const wanted = JidHelper.getBareJidLowerCase(jid);
    return new Observable((subscriber) => {
      subscriber.next(this.get(wanted));
      return this.onChange.on((changed) => {
        if (changed === wanted) subscriber.next(this.get(wanted));
      });
    });
  }

  /** The time up to which a conversation was read. */
  readUpTo(jid: string): number {
    return Math.max(this.positions.get(jid) ?? 0, this.readSince - 1);
  }

  /** Answers whether the message now counts as unread; nothing as long as that cannot be known. */
  markUnread(message: ChatMessage): boolean | undefined {
    if (isRoomMessage(message)) return false;
    const { jid, own } = getTimelineJid(message, this.surroundings.ownJid());
    if (!jid) return false;
    // It may have been written long ago, or elsewhere; whoever wrote it has told what was read by then.
    if (own) return false;
    if (!hasContent(message) && !isReactionNotice(message)) return false;
    if (this.undecided) {
      this.undecided.push(message);
      return undefined;
    }
    if (message.date <= this.readUpTo(jid) || this.readAhead.some((read) => isSame(read, message)))
      return false;
    const list = this.lists.get(jid) ?? [];
    // Notices have no ids.
    if (list.some((known) => equalsById(known, message) || known.equals(message))) return false;
    // After a login, the newest one comes first.
    const later = list.findLastIndex(({ date }) => date <= message.date) + 1;
    this.lists.set(jid, list.toSpliced(later, 0, message));
    this.updateUnreadMessageCount();
    this.onChange.trigger(jid);
    return true;
  }

  /** Whoever writes in a conversation has read what is there by now; what comes before the message reaches the server is news. */
  markAnswered(conversation: string): void {
    const jid = JidHelper.getBareJidLowerCase(conversation);
    const last = this.get(jid).at(-1);
    if (last) this.readAndTell(jid, last);
  }

  markRead(message: ChatMessageData): void {
    const { jid, own } = getTimelineJid(message, this.surroundings.ownJid());
    if (!jid || own) return;
    if (!this.surroundings.attended()) {
      this.notSeen.push(message);
      return;
    }
    this.readAndTell(jid, message);
  }

  markShown(messages: readonly ChatMessageData[]): void {
    if (!this.surroundings.attended()) return;
    for (const message of messages.toSorted((a, b) => a.date - b.date)) {
      const { jid, own } = getTimelineJid(message, this.surroundings.ownJid());
      if (!jid || own) continue;
      if (this.get(jid).some(({ date }) => date < message.date)) {
        const { stableId, date } = message;
        const read = { jid, stableId, date };
        this.readAhead = [...this.readAhead, read];
        this.change(jid, (one) => !isSame(read, one));
        this.store();
      } else this.readAndTell(jid, message);
    }
  }

  private readAndTell(jid: string, read: Pick<ChatMessageData, 'stableId' | 'date'>): void {
    const nextUnread = this.get(jid).find(({ date }) => date > read.date)?.date ?? Number.POSITIVE_INFINITY;
    const isReached = (one: ReadUpTo) => one.date < nextUnread && one.jid === jid;
    const message = [read, ...this.readAhead.filter(isReached)].reduce((a, b) => (b.date > a.date ? b : a));
    this.readAhead = this.readAhead.filter((one) => !isReached(one));
    const { date } = message;
    if (date <= (this.positions.get(jid) ?? 0)) return;
    // A notice has no id, but what was read with it has.
    const stableId =
      message.stableId ?? this.get(jid).findLast((one) => one.stableId && one.date <= date)?.stableId;
    const position = { jid, stableId, date };
    this.untold = [...this.untold.filter((one) => one.jid !== jid), position];
    this.readTo(position);
    this.store();
    this.surroundings.tellServer(position);
  }

  /** Somebody has come back to the window. */
  markSeen(): void {
    if (!this.surroundings.attended()) return;
    const seen = this.notSeen;
    this.notSeen = [];
    for (const message of seen) this.markRead(message);
  }

  /** On another device, or in a time before this session. */
  receivedPosition({ jid, date, sequenceNumber }: ChatMessageMarkRead): void {
    this.lastSequenceNumber = Math.max(this.lastSequenceNumber, sequenceNumber);
    const conversation = JidHelper.getBareJidLowerCase(jid);
    if (!conversation) return;
    this.untold = this.untold.filter((one) => one.jid !== conversation || one.date > date);
    this.readTo({ jid: conversation, date });
    this.store();
  }

  markReadReceived(markReadSinceDate: number): void {
    this.readSince = markReadSinceDate;
    const waiting = this.undecided ?? [];
    this.undecided = undefined;
    this.untold = this.untold.filter(({ date }) => date >= markReadSinceDate);
    this.store();
    for (const message of waiting) this.markUnread(message);
    this.updateUnreadMessageCount();
    for (const position of this.untold) this.surroundings.tellServer(position);
    for (const jid of this.lists.keys()) this.onChange.trigger(jid);
  }

  private readTo({ jid, date }: ReadUpTo): void {
    if (date <= (this.positions.get(jid) ?? 0)) return;
    this.positions.set(jid, date);
    this.change(jid, (message) => message.date > date);
    this.onMarkRead.trigger({ jid, date });
  }

  /** All of it together: the server tells only what came after the last position. */
  private store(): void {
    if (this.undecided) return;
    const readAhead = this.readAhead.filter((one) => one.date > this.readUpTo(one.jid));
    const positions = [...this.positions].filter(([, date]) => date >= this.readSince);
    this.surroundings.cache?.write(cacheKey, {
      sequence: this.lastSequenceNumber,
      since: this.readSince,
      positions,
      readAhead,
      untold: this.untold,
    });
  }

  remove(deleted: ChatMessageDeleted): void {
    for (const jid of this.lists.keys()) this.change(jid, (message) => !isIdMatch(message, deleted));
    this.notSeen = this.notSeen.filter((message) => !isIdMatch(message, deleted));
  }

  /** The user is no longer in the room, where nothing of it could be read. */
  leave(roomJid: string | undefined): void {
    const jid = JidHelper.getBareJidLowerCase(roomJid) ?? '';
    const last = this.get(jid).at(-1);
    if (!last) return;
    this.notSeen = this.notSeen.filter(
      (message) => getTimelineJid(message, this.surroundings.ownJid()).jid !== jid,
    );
    this.change(jid, () => false);
    this.onMarkRead.trigger({ jid, date: last.date });
  }

  private change(jid: string, keep: (message: ChatMessage) => boolean): void {
    const list = this.lists.get(jid) ?? [];
    const left = list.filter(keep);
    if (left.length === list.length) return;
    if (left.length) this.lists.set(jid, left);
    else this.lists.delete(jid);
    this.updateUnreadMessageCount();
    this.onChange.trigger(jid);
  }

  /** A new session tells all positions again. */
  awaitPositions(): void {
    this.undecided ??= [];
  }

  clear(): void {
    const known = [...this.lists.keys()];
    this.lists.clear();
    this.readAhead = [];
    this.notSeen = [];
    for (const count of [this.total, this.inRooms, this.direct]) count.trigger(0);
    for (const jid of known) this.onChange.trigger(jid);
  }

  private updateUnreadMessageCount(): void {
    const lists = [...this.lists];
    const count = (groupChat: boolean) =>
      lists
        .filter(([, [first]]) => first?.groupChat === groupChat)
        .reduce((sum, [jid]) => sum + this.count(jid), 0);
    const [inRooms, direct] = [count(true), count(false)];
    const total = inRooms + direct;
    if (total && !this.total.value) {
      log.i(`showing ${total} unread messages from ${[...this.lists.keys()].join()}`)();
    }
    this.total.trigger(total);
    this.inRooms.trigger(inRooms);
    this.direct.trigger(direct);
    this.surroundings.reportCount();
  }
}
