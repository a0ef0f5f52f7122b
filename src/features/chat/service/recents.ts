import type { ChatMessage, ChatMessageDeleted, ChatMessageUpdate } from '#api/messages/chat-messages';
import { DataEventDispatcher } from '#foundation/contract/events';
import { JidHelper } from '#foundation/contract/jids';
import type { RecentChatMessages } from '../contract/chat';
import { applyChatMessageUpdate, isIdMatch, isReactionNotice } from '../contract/chat-message';

type Place = 'sentByJid' | 'receivedByJid' | 'room';
const places: readonly Place[] = ['sentByJid', 'receivedByJid', 'room'];

const nothing: RecentChatMessages = {
  loading: true,
  sentByJid: new Map(),
  receivedByJid: new Map(),
  room: new Map(),
};

/** The last message of each conversation. */
export class RecentMessages {
  readonly onRecentMessages = new DataEventDispatcher<RecentChatMessages>();

  constructor(private readonly ownJid: () => string | undefined) {}

  setLoading(loading: boolean): void {
    const { value = nothing, triggered } = this.onRecentMessages;
    if (!triggered || value.loading !== loading) this.onRecentMessages.trigger({ ...value, loading });
  }

  rememberRecent(messages: readonly ChatMessage[]): void {
    const { value: before = nothing } = this.onRecentMessages;
    const changed = { ...before };
    for (const message of messages) {
      const { place, jid } = this.placeOf(message) ?? {};
      if (!place || !jid) continue;
      const known = changed[place].get(jid);
      // A history brings old messages, and every message comes more than once.
      if (known && (known.date > message.date || known.equals(message))) continue;
      if (changed[place] === before[place]) changed[place] = new Map(before[place]);
      (changed[place] as Map<string, ChatMessage>).set(jid, message);
    }
    if (places.some((place) => changed[place] !== before[place])) this.onRecentMessages.trigger(changed);
  }

  private placeOf(message: ChatMessage): { readonly place: Place; readonly jid: string } | undefined {
    const notice = isReactionNotice(message);
    const [source, target] = [message.sourceJid, message.targetJid].map(JidHelper.getBareJidLowerCase);
    const own = JidHelper.getBareJidLowerCase(this.ownJid());
    if (message.groupChat) return { place: 'room', jid: (source === own ? target : source) ?? '' };
    if (target === own) return { place: 'receivedByJid', jid: source ?? '' };
    return source === own && !notice ? { place: 'sentByJid', jid: target ?? '' } : undefined;
  }

  find(stableId: string | undefined): ChatMessage | undefined {
    const { value = nothing } = this.onRecentMessages;
    const messages = places.flatMap((place) => [...value[place].values()]);
    return messages.find((message) => !!stableId && message.stableId === stableId);
  }

  leave(roomJid: string | undefined): void {
    const { value } = this.onRecentMessages;
    const room = new Map(value?.room);
    if (value && room.delete(JidHelper.getBareJidLowerCase(roomJid) ?? ''))
      this.onRecentMessages.trigger({ ...value, room });
  }

  update(update: ChatMessageUpdate): void {
    this.change((message) => applyChatMessageUpdate(message, update));
  }

  /** Answers the conversations that have lost their last message. */
  remove(deleted: ChatMessageDeleted): string[] {
    const { value = nothing } = this.onRecentMessages;
    const lost = places.flatMap((place) =>
      [...value[place]].filter(([, message]) => isIdMatch(message, deleted)).map(([jid]) => jid),
    );
    this.change((message) => (isIdMatch(message, deleted) ? undefined : message));
    return lost;
  }

  private change(changeOne: (message: ChatMessage) => ChatMessage | undefined): void {
    const { value } = this.onRecentMessages;
    if (!value) return;
    const changed = { ...value };
    for (const place of places) {
      const entries = [...value[place]].map(([jid, message]) => [jid, message, changeOne(message)] as const);
      if (entries.every(([, before, after]) => before === after)) continue;
      changed[place] = new Map(entries.flatMap(([jid, , message]) => (message ? [[jid, message]] : [])));
    }
    if (places.some((place) => changed[place] !== value[place])) this.onRecentMessages.trigger(changed);
  }
}
