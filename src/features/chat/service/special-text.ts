import type { ChatMessage } from '#api/messages/chat-messages';
import { JidHelper } from '#foundation/contract/jids';
import type { TranslateService } from '#foundation/contract/texts';
import { doneReaction, isReactionNotice } from '../contract/chat-message';

/** Begins the text of a message that is a task. */
export const taskPrefix = '/todo ';

const keys = {
  ReactionsAdded: { task: 'chatMessage.special.completedTodo', other: 'chatMessage.special.reactedWith' },
  ReactionsRemoved: {
    task: 'chatMessage.special.reopenedTodo',
    other: 'chatMessage.special.removedReaction',
  },
};

/** Says in words what the server tells by fields: who reacted how to what. */
export function withSpecialText(
  message: ChatMessage,
  texts: Pick<TranslateService, 'getTranslation'>,
): ChatMessage {
  const { messageType, text = '', chatMessageReactions = [], groupChat, sourceJid } = message;
  if (!isReactionNotice(message)) return message;
  const reactions = chatMessageReactions.map(({ reaction }) => reaction);
  const isTask = text.startsWith(taskPrefix) && reactions.includes(doneReaction);
  const { task, other } = keys[messageType as keyof typeof keys];
  const words = isTask
    ? texts.getTranslation(task, [text.slice(taskPrefix.length)])
    : texts.getTranslation(other, [reactions.join(' '), text]);
  const nick = groupChat ? JidHelper.getRessource(sourceJid) : '';
  return Object.assign(message.deepCopy(), { text: nick ? `${nick} ${words}` : words });
}
