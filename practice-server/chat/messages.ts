/*
 * Takes a chat message through its life: writing, editing, deleting and being read. A request to
 * send is sorted into reactions, an edit, a sign of typing or a new message, and only the last
 * goes through post, which stores the message before it delivers it. Finding messages, checking
 * who owns them and knowing whom to tell is left to the delivery functions.
 */
import {
  ChatMessage,
  ChatMessageDeleted,
  ChatMessageMarker,
  ChatMessageMarkRead,
  ChatMessageTodo,
} from '#api/messages/chat-messages';
import {
  type ChatDeleteMessageContent,
  type ChatSendMarkRead,
  type ChatSendMessageQueryContent,
  ChatSendMessageResponseContent,
} from '#api/messages/chat-sending';
import { Refusal } from '../queries/exchange';
import { senderOf } from './archive';
import type { Chat } from './chat';
import { address, audience, change, deliver, find, findOwn, updateOf } from './delivery';
import { findEmbeds } from './embeds';
import { react, taskPrefix } from './reactions';
import { isAdmin } from './rooms';
import { bareJid, type ChatUser } from './users';

type Sent = Partial<Omit<ChatMessage, 'date'>> & { readonly receiverUri?: string; readonly date?: number };

/** Brings a new message to everybody in the conversation, and keeps it. */
export function post(chat: Chat, sender: ChatUser, { receiverUri, ...fields }: Sent): ChatMessage {
  // Comes first because it may refuse; until then no id is taken and nothing is stored.
  const message = address(chat, sender, receiverUri, fields);
  const id = chat.newId();
  const { text = '' } = fields;
  const isTask = text.startsWith(taskPrefix);
  // The prefix only marks a task, so it is cut off before the text is stored and searched for
  // embeds.
  const shown = isTask ? text.slice(taskPrefix.length) : text;
  // With the id 12, the message gets the stableId 'm12' and the databaseId '12'.
  Object.assign(message, {
    stableId: `m${id}`,
    databaseId: `${id}`,
    text: shown,
    todo: isTask ? new ChatMessageTodo() : undefined,
    chatMessageEmbeds: findEmbeds(shown, chat.users, chat.files),
  });
  chat.archive.add(message);
  deliver(chat, message);
  return message;
}

export function send(
  chat: Chat,
  sender: ChatUser,
  content: ChatSendMessageQueryContent,
): ChatSendMessageResponseContent {
  const { text, html, receiverUri, groupChat, typingIndication, updateToStableId: stableId } = content;
  // Has to be checked first, since reactions without text would otherwise pass for an edit or a
  // sign of typing.
  if (content.embedReactions && !text && !html) return react(chat, sender, content);
  if (stableId) {
    const message = findOwn(chat, sender, { stableId });
    const lastEdit = chat.clock.now();
    const chatMessageEmbeds = findEmbeds(text ?? '', chat.users, chat.files);
    // The text is given a second time as plainText because change does not pass on a text among
    // the fields.
    change(chat, message, { text, lastEdit, chatMessageEmbeds }, { plainText: text });
    return ChatSendMessageResponseContent.of({ stableId });
  }
  // Such a message is neither stored nor numbered, so the answer has no stableId.
  if (!text && !html) {
    // Only tells that somebody is typing, or no longer is.
    deliver(chat, address(chat, sender, receiverUri, { groupChat, typingIndication }));
    return new ChatSendMessageResponseContent();
  }
  const { replyToStableId, replyToJid, replyToText, senderId } = content;
  const reply = { replyToStableId, replyToJid, replyToText };
  const message = post(chat, sender, { receiverUri, groupChat, senderId, text, html, ...reply });
  return ChatSendMessageResponseContent.of({ stableId: message.stableId });
}

export function remove(chat: Chat, user: ChatUser, content: ChatDeleteMessageContent): void {
  const message = find(chat, user, content);
  const { stableId, databaseId, groupChat } = message;
  const gone = ChatMessageDeleted.of({ stableId, databaseId, groupChat });
  // Unless it is to go for the others too, only this user is told and the archive is given their
  // jid.
  if (!content.deleteForRemote) {
    chat.archive.remove(message, user.jid);
    chat.tell(user.jid, gone);
    return;
  }
  const room = groupChat && chat.rooms.get(message.targetJid);
  // Between two people only the sender may delete for both; in a room its admins may as well.
  if (senderOf(message) !== user.jid && !(room && isAdmin(room, user.jid))) {
    throw new Refusal('ACCESS_DENIED', 'This is the message of somebody else.');
  }
  chat.archive.remove(message);
  for (const jid of audience(chat, message)) chat.tell(jid, gone);
}

export function markRead(chat: Chat, reader: ChatUser, content: ChatSendMarkRead): void {
  const { stableId, date } = content;
  const jid = bareJid(content.jid);
  const positions = chat.readPositions.get(reader.jid) ?? [];
  // Positions only move forward: if 200 is known for a conversation, marks of 150 or 200 change
  // nothing and nobody is told.
  if (positions.some((known) => known.jid === jid && known.date >= date)) return;
  const position = ChatMessageMarkRead.of({ jid, date, sequenceNumber: chat.newId() });
  // The old position in the same conversation is dropped, so there is one for each.
  chat.readPositions.set(reader.jid, [...positions.filter((known) => known.jid !== jid), position]);
  chat.tell(reader.jid, position);
  const message = chat.archive.find({ stableId, databaseId: undefined });
  // Senders learn that they were read only in conversations between two people, and not from their
  // own reading.
  if (!message || message.groupChat || senderOf(message) === reader.jid) return;
  message.messageMarkers = [ChatMessageMarker.of({ stableId, type: 'Displayed' })];
  chat.tell(senderOf(message), updateOf(message, { messageMarkers: message.messageMarkers }));
}
