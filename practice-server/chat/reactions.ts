/*
 * Sets what a user's reactions to a message are and derives from them whether a task is done. The
 * query brings the full set that the user wants, not a difference. From it and the stored
 * reactions, react works out the new list, tells the others what was removed and what was added,
 * and stores the list together with the state of the task.
 */
import { type ChatMessage, ChatMessageReaction, ChatMessageTodo } from '#api/messages/chat-messages';
import { type ChatSendMessageQueryContent, ChatSendMessageResponseContent } from '#api/messages/chat-sending';
import { senderOf } from './archive';
import type { Chat } from './chat';
import { address, audience, change, find } from './delivery';
import type { ChatUser } from './users';

/** Begins the text that makes a task. */
export const taskPrefix = '/todo ';
/** Whoever gives it to a task has done it. */
const done = '☑️';

/** Replaces all reactions of the user to the message. */
export function react(
  chat: Chat,
  user: ChatUser,
  { embedReactions = [], replyToStableId: stableId }: ChatSendMessageQueryContent,
): ChatSendMessageResponseContent {
  const message = find(chat, user, { stableId, databaseId: undefined });
  // The same reaction to two embeds counts as two, so both parts make up the identity.
  const key = ({ reaction, embedIndex }: Pick<ChatMessageReaction, 'reaction' | 'embedIndex'>) =>
    `${reaction} ${embedIndex}`;
  const before = message.chatMessageReactions ?? [];
  const wanted = new Map(embedReactions.map((reaction) => [key(reaction), reaction]));
  // A Map keeps the place of a key that comes again, so reactions already there stay in order and
  // new ones follow.
  const all = new Map([...before, ...embedReactions].map((reaction) => [key(reaction), reaction]));
  // If a and b gave 👍 and a now sends only 🎉, the result is 👍 by b and 🎉 by a. A reaction without
  // senders becomes an empty array, which flatMap drops.
  const after = [...all].flatMap(([name, { reaction, embedIndex }]) => {
    const known = before.find((one) => key(one) === name)?.senders ?? [];
    const others = known.filter((jid) => jid !== user.jid);
    const senders = wanted.has(name) ? [...others, user.jid] : others;
    const senderCount = senders.length;
    return senderCount ? ChatMessageReaction.of({ reaction, embedIndex, senders, senderCount }) : [];
  });
  const had = before.filter(({ senders }) => senders?.includes(user.jid));
  // These entries are from before the change, so their senders still include the user. The added
  // ones below come from the new list.
  notice(
    chat,
    user,
    message,
    'ReactionsRemoved',
    had.filter((reaction) => !wanted.has(key(reaction))),
  );
  const isNew = (reaction: ChatMessageReaction) =>
    wanted.has(key(reaction)) && !had.some((one) => key(one) === key(reaction));
  notice(chat, user, message, 'ReactionsAdded', after.filter(isNew));
  change(chat, message, { chatMessageReactions: after, todo: taskAfter(chat, message, after) });
  return ChatSendMessageResponseContent.of({ stableId });
}

function taskAfter(
  { clock }: Chat,
  { todo }: ChatMessage,
  reactions: readonly ChatMessageReaction[],
): ChatMessageTodo | undefined {
  // The first sender of the mark counts as the one who did the task. If they take it back, the
  // next one takes their place, with a new time.
  const [resolvedByJid] = reactions.find(({ reaction }) => reaction === done)?.senders ?? [];
  // With the same resolver the task is returned untouched; otherwise each further reaction would
  // move the time at which it was done.
  if (!todo || todo.resolvedByJid === resolvedByJid) return todo;
  const resolvedAtTimestamp = resolvedByJid ? clock.now() : undefined;
  return ChatMessageTodo.of({ resolvedByJid, resolvedAtTimestamp });
}

/** Tells the others in a message that is not kept. */
function notice(
  chat: Chat,
  user: ChatUser,
  message: ChatMessage,
  messageType: 'ReactionsAdded' | 'ReactionsRemoved',
  chatMessageReactions: readonly ChatMessageReaction[],
): void {
  if (!chatMessageReactions.length) return;
  const { stableId, groupChat, targetJid, text = '', todo } = message;
  // In a conversation of two, targetJid is the user's own address when they react to a message
  // they received, so the notice goes to its sender instead.
  const receiverUri = groupChat || senderOf(message) === user.jid ? targetJid : senderOf(message);
  const sent = address(chat, user, receiverUri, {
    groupChat,
    messageType,
    text: todo ? taskPrefix + text : text,
    replyToStableId: stableId,
    replyToJid: senderOf(message),
    chatMessageReactions: [...chatMessageReactions],
  });
  for (const jid of audience(chat, sent)) if (jid !== user.jid) chat.tell(jid, sent);
}
