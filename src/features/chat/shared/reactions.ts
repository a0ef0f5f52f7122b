import { type ChatMessage, ChatMessageReaction, ChatMessageTodo } from '#api/messages/chat-messages';
import { JidHelper } from '#foundation/contract/jids';
import type { ReactionChange } from '../contract/chat';
import { type ChatMessageData, copyChatMessage, doneReaction } from '../contract/chat-message';
import { besideMessage, type ChatOutbox, type WaitingMessage } from '../contract/outbox';

type Given = { readonly reaction?: string; readonly embedIndex?: number };
type Chosen = Pick<ReactionChange, 'reaction' | 'embedIndex'> & { readonly given?: boolean };

export const isSameReaction = (one: Given, { reaction, embedIndex }: Chosen): boolean =>
  one.reaction === reaction && one.embedIndex === embedIndex;

/** Gives the reaction or, unless told which, takes back the one that is there; answers whether it was given. */
export async function react(
  outbox: Pick<ChatOutbox, 'add' | 'waiting'>,
  message: ChatMessageData,
  ownJid: string | undefined,
  chosen: Chosen,
): Promise<boolean> {
  // The screen may not show the last click yet.
  const present = withReactions(copyChatMessage(message), outbox.waiting.value ?? [], ownJid);
  const { stableId, senderId, groupChat, chatMessageReactions = [] } = present;
  const { senders = [] } = chatMessageReactions.find((one) => isSameReaction(one, chosen)) ?? {};
  const { given = !senders.some((jid) => JidHelper.bareJidEquals(jid, ownJid)) } = chosen;
  const target = { stableId, senderId, groupChat, chatMessageReactions };
  const reaction = { ...chosen, given, message: target };
  const outgoing = besideMessage(message, ownJid, { text: '', reaction });
  if (outgoing) await outbox.add(outgoing);
  return given;
}

/** The message with what the user has given and taken back, even before the server knows it. */
export function withReactions(
  message: ChatMessage,
  unsent: readonly WaitingMessage[],
  ownJid = '',
): ChatMessage {
  const changes = unsent.filter(
    ({ message: { reaction } }) => reaction && reaction.message.stableId === message.stableId,
  );
  return changes.reduce((before, { createdAt, message: { reaction } }) => {
    const { chatMessageReactions, todo } = before;
    const isDone = todo && reaction!.reaction === doneReaction;
    const done = reaction!.given ? { resolvedByJid: ownJid, resolvedAtTimestamp: createdAt } : {};
    return Object.assign(before.deepCopy(), {
      chatMessageReactions: changed(chatMessageReactions, reaction!, ownJid),
      todo: isDone ? ChatMessageTodo.of(done) : todo,
    });
  }, message);
}

function changed(
  reactions: readonly ChatMessageReaction[] = [],
  change: ReactionChange,
  ownJid: string,
): ChatMessageReaction[] {
  const { reaction, embedIndex, given } = change;
  const all = reactions.some((one) => isSameReaction(one, change))
    ? reactions
    : [...reactions, ChatMessageReaction.of({ reaction, embedIndex })];
  return all.flatMap((one) => {
    if (!isSameReaction(one, change)) return one;
    const others = (one.senders ?? []).filter((jid) => !JidHelper.bareJidEquals(jid, ownJid));
    const senders = given ? [...others, ownJid] : others;
    return senders.length
      ? ChatMessageReaction.of({ reaction, embedIndex, senders, senderCount: senders.length })
      : [];
  });
}
