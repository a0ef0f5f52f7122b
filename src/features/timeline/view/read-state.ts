import { computed, DestroyRef, effect, Injectable, inject, signal, untracked } from '@angular/core';
import { combineLatest, throttleTime } from 'rxjs';
import { LoginService } from '#api/contract/login';
import { ChatService } from '#features/chat/contract/chat';
import {
  type ChatMessageData,
  getTimelineJid,
  hasBeenRead,
  isReactionNotice,
  senderJid,
} from '#features/chat/contract/chat-message';
import { systemClock } from '#foundation/clock';
import type { Remover } from '#foundation/contract/events';
import { JidHelper } from '#foundation/contract/jids';
import { latestOf } from '#ui/frame/contract/signals';
import { VoipMissedAndUnreadService } from '../contract/missed';
import type { TimelineContainer } from '../contract/timeline';
import { CallTimelineEntry } from '../entries/call-entries';
import { ChatRoomInviteTimelineEntry, ChatTimelineEntry, messageOf } from '../entries/chat-entries';
import type { TimelineEntry } from '../entries/entry';
import { showsAllMissedCalls } from '../filter/own-calls';
import type { EntryRow, TimelineRow } from '../list/rows';
import { entriesOf } from '../service/containers';
import { ReadTracker } from './read-tracker';
import { TimelineModel } from './timeline-model';

/** Notifications hold a message back for half a second: whoever reads along by then is not told of it. */
const delays = { call: 1000, other: 100 };
/** Nobody reads while a wheel turns. */
const lookMsecs = 200;
const burstMsecs = 200;

interface SeenEntry {
  readonly key: string;
  readonly isCall: boolean;
  readonly entry: TimelineEntry;
}

/** Which messages are new, and what of the timeline the user has read by now. */
@Injectable()
export class ReadState {
  private readonly model = inject(TimelineModel);
  private readonly chat = inject(ChatService, { optional: true });
  private readonly missed = inject(VoipMissedAndUnreadService);
  private readonly user = inject(LoginService).user;
  private readonly clock = systemClock;
  private watchedSince = Number.POSITIVE_INFINITY;
  private readonly tracker = new ReadTracker<SeenEntry>(delays);
  private stopLook?: Remover;
  private stopTimer?: Remover;
  private newestSeenCall = 0;
  /** Something was marked as read since the user came. */
  private isReading = false;

  private readonly jid = computed(() => (this.model.type() === 'Own' ? undefined : this.model.filter().jid));
  /** The user's own timeline shows many conversations. */
  private readonly conversations = computed(
    () => {
      const jid = this.jid();
      return jid ? [jid] : conversationsIn(this.model.result()?.values ?? [], this.user.value?.userChatId);
    },
    { equal: (a, b) => a.join() === b.join() },
  );
  private readonly unread = latestOf(() => {
    const { chat } = this;
    const lists = chat ? this.conversations().map((jid) => chat.unreadChatMessages(jid)) : undefined;
    // Many may come at once.
    return (
      lists &&
      combineLatest(lists).pipe(throttleTime(burstMsecs, undefined, { leading: true, trailing: true }))
    );
  });
  readonly unreadStableIds = computed<ReadonlySet<string>>(
    () => new Set((this.unread() ?? []).flat().flatMap(({ stableId }) => stableId ?? [])),
  );

  /** What came later was new when the user came; its beginning stays marked while they read on. */
  readonly newSince = signal<number | undefined>(undefined);
  private newUntil = 0;
  /** The user has this timeline before their eyes. */
  readonly watched = signal(false);

  constructor() {
    inject(DestroyRef).onDestroy(() => {
      this.stopLook?.();
      this.stopTimer?.();
    });
    effect(() => {
      this.watchedSince = this.watched() ? this.clock.now() : Number.POSITIVE_INFINITY;
    });
    effect(() => {
      if (!this.jid()) return;
      const unread = (this.unread() ?? [])
        .flat()
        .filter((message) => !isReactionNotice(message) && !this.sawComing(message));
      untracked(() => void this.markNew(unread));
    });
  }

  private sawComing({ date }: ChatMessageData): boolean {
    return untracked(this.watched) && date > this.watchedSince;
  }

  /** Whoever reads along needs no mark; until then, the messages arrive one by one. */
  private async markNew(unread: readonly ChatMessageData[]): Promise<void> {
    const [oldest, jid] = [unread[0], this.jid()];
    if (!oldest || !jid || (this.isReading && this.watched())) return;
    this.isReading = false;
    const isSameVisit = this.newSince() !== undefined && oldest.date <= this.newUntil;
    this.newUntil = unread.at(-1)!.date;
    if (isSameVisit) return;
    // Not all that is unread may be known here.
    const readUpTo = await this.chat?.readUpTo(jid);
    if (jid === this.jid()) this.newSince.set(Math.min(readUpTo ?? 0, oldest.date - 1));
  }

  readonly isOwn = ({ content }: ChatTimelineEntry): boolean =>
    JidHelper.bareJidEquals(senderJid(content), this.user.value?.userChatId);

  /** Ends the mark once the user has answered. */
  checkNewest(entries: readonly TimelineEntry[]): void {
    const newest = entries.findLast((entry) => entry instanceof ChatTimelineEntry);
    if (newest && this.isOwn(newest)) this.endMark();
  }

  endMark(): void {
    this.newSince.set(undefined);
  }

  /** Called whenever something else comes into view. */
  lookSoon(visible: () => readonly TimelineRow[]): void {
    this.stopLook ??= this.clock.after(lookMsecs, () => this.look(visible));
  }

  private look(visible: () => readonly TimelineRow[]): void {
    this.stopLook = undefined;
    this.stopTimer?.();
    this.stopTimer = undefined;
    if (!this.watched()) {
      this.tracker.pause();
      return;
    }
    const entries = visible()
      .filter((row): row is EntryRow => row.kind === 'entry')
      .map(({ key, entry }) => ({ key, entry, isCall: entry.isCall }));
    const now = this.clock.now();
    const { read, next } = this.tracker.look(entries, now);
    this.markMessages(read.map(({ entry }) => entry));
    this.markCalls(read.map(({ entry }) => entry));
    if (next) this.stopTimer = this.clock.after(Math.max(100, next - now), () => this.look(visible));
  }

  private markMessages(entries: readonly TimelineEntry[]): void {
    const unread = this.unreadStableIds();
    const messages = entries
      // Whoever looks through everything has not read a conversation; an invitation is all there is to it.
      .filter((entry) => this.jid() || entry instanceof ChatRoomInviteTimelineEntry)
      .map(messageOf)
      .filter((message) => !!message?.stableId && unread.has(message.stableId)) as ChatMessageData[];
    const { chatMessages, searchTerm } = this.model.filter();
    const isWhole = !!this.jid() && chatMessages && !searchTerm;
    if (isWhole) messages.push(...this.withoutPlace(entries));
    if (!messages.length) return;
    this.isReading = true;
    if (isWhole) this.chat?.markRead(messages.reduce((a, b) => (b.date > a.date ? b : a)));
    // Between the messages that were found there may be others.
    else this.chat?.markShown(messages);
  }

  /**
   * Reactions stand at older messages, and what was deleted during a lost connection stands nowhere: whoever sees the
   * end of the conversation is up to date with them.
   */
  private withoutPlace(entries: readonly TimelineEntry[]): readonly ChatMessageData[] {
    const days = this.model.result()?.values ?? [];
    const end = days.at(-1)?.groups.at(-1)?.entries.at(-1);
    if (!end || !entries.includes(end)) return [];
    const unread = (this.unread() ?? []).flat();
    if (this.model.loading() || this.model.failed().length) return unread.filter(isReactionNotice);
    const shown = new Set(entriesOf(days).map((entry) => messageOf(entry)?.stableId));
    return unread.filter((message) => isReactionNotice(message) || !shown.has(message.stableId));
  }

  private markCalls(entries: readonly TimelineEntry[]): void {
    if (this.model.type() !== 'Own' && this.model.type() !== 'Calls') return;
    const { userPersonId: personId, userCompanyId: companyId } = this.user.value ?? {};
    if (!showsAllMissedCalls(this.model.filter(), { personId, companyId })) return;
    const calls = entries.filter((entry) => entry instanceof CallTimelineEntry);
    const newest = Math.max(...calls.map(({ content }) => content.startTime));
    if (newest <= this.newestSeenCall || !calls.length) return;
    this.newestSeenCall = newest;
    this.missed.updateLastSeenCallDate(newest);
  }
}

function conversationsIn(days: readonly TimelineContainer[], ownJid?: string): readonly string[] {
  const messages = entriesOf(days).flatMap((entry) => messageOf(entry) ?? []);
  return [...new Set(messages.flatMap((message) => getTimelineJid(message, ownJid).jid ?? []))].toSorted();
}

/** Whoever has read a message has read all that came before it: its time, by their address. */
export function lastRead(days: readonly TimelineContainer[]): ReadonlyMap<string, number> {
  const read = entriesOf(days).flatMap((entry) => {
    const message = messageOf(entry);
    // In a room, that somebody has read one says nothing of the others.
    if (!message || message.groupChat || !hasBeenRead(message)) return [];
    return [[JidHelper.getBareJidLowerCase(message.targetJid) ?? '', message.date] as const];
  });
  return new Map(read);
}
