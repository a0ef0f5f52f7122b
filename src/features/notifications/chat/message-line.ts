import type { Data } from '#api/contract/messages';
import type { ChatMessage, ChatMessageUpdate } from '#api/messages/chat-messages';
import { removesSubject } from '#features/chat/contract/chat-message';
import { beginningOf, lineOf, thumbnailOf } from '#features/chat/shared/message-parts';
import type { NotificationText } from '#ui/frame/contract/notification';

/** Whoever wants to read more opens the conversation. */
const maxLength = 1000;

/** A message in one line, with its first picture. All else that it shows beside its text is named. */
export function lineOfMessage(message: Data<ChatMessage> | Data<ChatMessageUpdate>): NotificationText {
  const { todo, vote, chatMessageEmbeds = [] } = message;
  const text = 'plainText' in message ? message.plainText : message.text;
  const line = beginningOf(lineOf({ text, chatMessageEmbeds }), maxLength);
  const picture = chatMessageEmbeds.map(thumbnailOf).find(Boolean);
  if (todo) return { key: 'chatMessage.special.addedTodo', args: [line], picture };
  if (vote) return { key: 'chatMessage.special.createdPoll', args: [line] };
  if (!line && 'subject' in message) {
    if (message.subject) return { key: 'room.SubjectChanged', args: [message.subject] };
    if (removesSubject(message)) return { key: 'room.SubjectRemoved' };
  }
  return { msg: line, picture };
}
