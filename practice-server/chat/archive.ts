import { CarbonCopyChatMessage, type ChatMessage } from '#api/messages/chat-messages';
import {
  type ChatRequestHistoryContent,
  ChatRequestHistoryResponseContent,
  type ChatRequestRecentsContent,
  ChatRequestRecentsResponseContent,
} from '#api/messages/chat-sending';
import { fold, searchable } from '#foundation/search';
import { bareJid } from './users';

/** Whoever wrote it; in rooms the visible address holds only a nickname. */
export const senderOf = ({ originalSourceJid, sourceJid }: ChatMessage) =>
  bareJid(originalSourceJid ?? sourceJid);

/** The other side, seen from one of both; for everybody in a room it is the room. */
export function partnerOf(message: ChatMessage, viewer: string): string {
  const target = bareJid(message.targetJid);
  return message.groupChat || target !== viewer ? target : senderOf(message);
}

/** As people read it: files by their names, not by their addresses. */
const wordsOf = ({ text = '', chatMessageEmbeds = [] }: ChatMessage): string =>
  chatMessageEmbeds.reduce(
    (words, { contentFragment, fileName }) =>
      contentFragment && fileName ? words.replaceAll(contentFragment, () => fileName) : words,
    text,
  );

const pageSize = 50;

/** Every message of the company, in the order of time. */
export class Archive {
  private messages: ChatMessage[] = [];
  /** Who has deleted a message for themselves alone. */
  private readonly hidden = new Map<ChatMessage, Set<string>>();

  constructor(private readonly mayRead: (viewer: string, room: string, date: number) => boolean) {}

  add(message: ChatMessage): void {
    this.messages.push(message);
  }

  find({ stableId, databaseId }: Pick<ChatMessage, 'stableId' | 'databaseId'>): ChatMessage | undefined {
    return this.messages.find(
      (message) =>
        (stableId && message.stableId === stableId) || (databaseId && message.databaseId === databaseId),
    );
  }

  remove(message: ChatMessage, viewer?: string): void {
    if (!viewer) this.messages = this.messages.filter((other) => other !== message);
    else this.hidden.set(message, new Set(this.hidden.get(message)).add(viewer));
  }

  /** Everything that the viewer may see, as their own clients hear of it. */
  private seenBy(viewer: string, partners: readonly string[] = []): ChatMessage[] {
    const wanted = partners.map(bareJid);
    return this.messages.filter((message) => {
      const partner = partnerOf(message, viewer);
      const mayRead = message.groupChat
        ? this.mayRead(viewer, partner, message.date)
        : [senderOf(message), bareJid(message.targetJid)].includes(viewer);
      const isWanted = !wanted.length || wanted.includes(partner);
      return mayRead && isWanted && !this.hidden.get(message)?.has(viewer);
    });
  }

  /** One page, counted back from a moment; the oldest message first. */
  readHistory(viewer: string, request: ChatRequestHistoryContent): ChatRequestHistoryResponseContent {
    const { requestJids = [], groupChat, searchTerm = '', todoStates = [] } = request;
    const { requestHistoryDate: before, afterDate: after } = request;
    const { requestHistoryStartCount: start, requestHistoryEndCount: end } = request;
    const words = fold(searchTerm).split(/\s+/).filter(Boolean);
    const found = this.seenBy(viewer, requestJids).filter((message) => {
      const { date, todo } = message;
      const state = !todo ? 'None' : todo.resolvedAtTimestamp ? 'Closed' : 'Open';
      return (
        (!requestJids.length || message.groupChat === groupChat) &&
        (!before || date <= before.getTime()) &&
        (!after || date > after.getTime()) &&
        (!todoStates.length || todoStates.includes(state)) &&
        (!words.length || words.every((word) => searchable(wordsOf(message)).includes(word)))
      );
    });
    const last = found.length - start;
    const first = found.length - (end > start ? end : start + pageSize);
    const page = found.slice(Math.max(0, first), Math.max(0, last));
    return ChatRequestHistoryResponseContent.of({
      haveMore: first > 0,
      messages: page.map((message) => copyFor(message, viewer)),
    });
  }

  /** The last message of each conversation, in both directions. */
  readRecents(
    viewer: string,
    { requestJids, afterDate: after, beforeDate: before }: Partial<ChatRequestRecentsContent>,
  ): ChatRequestRecentsResponseContent {
    const lists = {
      receivedMessages: new Map<string, ChatMessage>(),
      sentMessages: new Map<string, ChatMessage>(),
      roomMessages: new Map<string, ChatMessage>(),
    };
    for (const message of this.seenBy(viewer, requestJids)) {
      if ((after && message.date <= after.getTime()) || (before && message.date > before.getTime())) continue;
      const direction = senderOf(message) === viewer ? 'sentMessages' : 'receivedMessages';
      lists[message.groupChat ? 'roomMessages' : direction].set(partnerOf(message, viewer), message);
    }
    const copies = Object.entries(lists).map(([name, messages]) => [
      name,
      [...messages.values()].map((message) => copyFor(message, viewer)),
    ]);
    return ChatRequestRecentsResponseContent.of({ ...Object.fromEntries(copies), last: true });
  }
}

export function copyFor(message: ChatMessage, viewer: string): CarbonCopyChatMessage {
  return CarbonCopyChatMessage.deepCopy({ ...message, sent: senderOf(message) === viewer })!;
}
