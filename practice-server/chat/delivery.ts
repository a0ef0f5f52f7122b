/*
 * Settles whom a chat message concerns and tells them. A new message gets its source and target in
 * address and goes out through deliver, while a stored one is looked up with find or findOwn and
 * altered through change, which sends only the news. Who hears of a message and who may look it up
 * both depend on audience.
 */
import { ChatMessage, ChatMessageUpdate } from '#api/messages/chat-messages';
import { Refusal } from '../queries/exchange';
import { copyFor, senderOf } from './archive';
import type { Chat } from './chat';
import { mayWrite } from './rooms';
import { bareJid, type ChatUser } from './users';

/** Changes a stored message and tells everybody what is different. */
export function change(
  chat: Chat,
  message: ChatMessage,
  fields: Partial<ChatMessage>,
  news: Partial<ChatMessageUpdate> = {},
): void {
  Object.assign(message, fields);
  const { lastEdit, chatMessageEmbeds, chatMessageReactions, todo, vote } = fields;
  // Only these fields are passed on by themselves. Anything else that clients should hear of, such
  // as a new text, has to come in news, which also wins where both name a field.
  const told = { lastEdit, chatMessageEmbeds, chatMessageReactions, todo, vote, ...news };
  for (const jid of audience(chat, message)) chat.tell(jid, updateOf(message, told));
}

export const updateOf = (
  { stableId, databaseId, groupChat }: ChatMessage,
  fields: Partial<ChatMessageUpdate>,
): ChatMessageUpdate => ChatMessageUpdate.of({ stableId, databaseId, groupChat, ...fields });

/** Writes down who says it to whom. */
export function address(
  chat: Chat,
  { jid, name }: ChatUser,
  receiverUri: string | undefined,
  fields: Partial<ChatMessage>,
): ChatMessage {
  const targetJid = bareJid(receiverUri);
  const room = fields.groupChat ? chat.rooms.get(targetJid) : undefined;
  // In a group the sender has to be a member, otherwise the receiver has to be a chat user. A room
  // that does not exist is refused in the same way.
  const isKnown = fields.groupChat ? room?.members.has(jid) : chat.users.has(targetJid);
  if (!isKnown) throw new Refusal('NOT_FOUND', `There is nobody at ${targetJid}.`);
  if (room && !mayWrite(room, jid)) throw new Refusal('ACCESS_DENIED', 'This room is only for reading.');
  const source = room
    ? { sourceJid: `${targetJid}/${name}`, originalSourceJid: jid }
    : { sourceJid: jid, originalSourceJid: undefined };
  // A date among the fields beats the clock; source and target come last, so the fields cannot
  // replace them.
  return ChatMessage.of({ date: chat.clock.now(), ...fields, ...source, targetJid });
}

/** Own clients hear of a message as a copy, everybody else as the message itself. */
export function deliver(chat: Chat, message: ChatMessage): void {
  const sender = senderOf(message);
  // The stored message is later altered in place by change, so the others get a copy of its
  // present state.
  const told = message.deepCopy();
  for (const jid of audience(chat, message)) {
    chat.tell(jid, jid === sender ? copyFor(message, sender) : told);
  }
}

export function audience(chat: Chat, message: ChatMessage): Set<string> {
  const target = bareJid(message.targetJid);
  const room = message.groupChat && chat.rooms.get(target);
  // Being a set, it names somebody who writes to themselves only once.
  return room ? room.members : new Set([senderOf(message), target]);
}

export function find(
  chat: Chat,
  user: ChatUser,
  ids: Pick<ChatMessage, 'stableId' | 'databaseId'>,
): ChatMessage {
  const message = chat.archive.find(ids);
  // Outsiders get the same answer as for a message that does not exist.
  if (!message || !audience(chat, message).has(user.jid)) {
    throw new Refusal('NOT_FOUND', 'There is no such message.');
  }
  return message;
}

export function findOwn(chat: Chat, user: ChatUser, ids: { readonly stableId: string }): ChatMessage {
  const message = find(chat, user, { ...ids, databaseId: undefined });
  if (senderOf(message) !== user.jid) {
    throw new Refusal('ACCESS_DENIED', 'This is the message of somebody else.');
  }
  return message;
}
