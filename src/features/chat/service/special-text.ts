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
  const { messageType, chatMessageReactions = [], groupChat, sourceJid } = message;
  if (!isReactionNotice(message)) return message;
  const text = withFileNames(message.text ?? '');
  const reactions = chatMessageReactions.map(({ reaction }) => reaction);
  const plain = text.startsWith(taskPrefix) ? text.slice(taskPrefix.length) : text;
  const isTask = plain !== text && reactions.includes(doneReaction);
  const { task, other } = keys[messageType as keyof typeof keys];
  const words = isTask
    ? texts.getTranslation(task, [plain])
    : texts.getTranslation(other, [reactions.join(' '), plain]);
  const nick = groupChat ? JidHelper.getRessource(sourceJid) : '';
  return Object.assign(message.deepCopy(), { text: nick ? `${nick} ${words}` : words });
}

const upload = /https?:\/\/\S+\/chatUpload\/([^/?\s]+)\?\S*/g;

/** The address of a file holds the key to it, which is no reading matter. */
const withFileNames = (text: string): string =>
  text.replace(upload, (address, name: string) => {
    try {
      return decodeURIComponent(name);
    } catch {
      return address;
    }
  });
