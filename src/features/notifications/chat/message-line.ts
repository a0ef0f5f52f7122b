import type { Data } from '#api/contract/messages';
import type { ChatMessage, ChatMessageUpdate } from '#api/messages/chat-messages';
import { removesSubject } from '#features/chat/contract/chat-message';
import { beginningOf, textOf } from '#features/chat/shared/message-parts';
import { shownName } from '#foundation/contract/formats';
import type { NotificationText } from '#ui/frame/contract/notification';

/** Whoever wants to read more opens the conversation. */
const maxLength = 1000;

/** A message in one line. What it shows beside its text is named, as pictures have no room here. */
export function lineOfMessage(message: Data<ChatMessage> | Data<ChatMessageUpdate>): NotificationText {
  const { todo, vote, chatMessageEmbeds } = message;
  const text = beginningOf(('plainText' in message ? message.plainText : message.text) ?? '', maxLength);
  const line = withNames(text, chatMessageEmbeds);
  if (todo) return { key: 'chatMessage.special.addedTodo', args: [line] };
  if (vote) return { key: 'chatMessage.special.createdPoll', args: [line] };
  if (!line && 'subject' in message) {
    if (message.subject) return { key: 'room.SubjectChanged', args: [message.subject] };
    if (removesSubject(message)) return { key: 'room.SubjectRemoved' };
  }
  const files = chatMessageEmbeds?.flatMap(({ fileName }) => shownName(fileName) || []) ?? [];
  return { msg: line || files.join(', ') };
}

/** People and files stand in the text by their addresses; the server adds the names. */
const withNames = (text: string, embeds: Data<ChatMessage>['chatMessageEmbeds'] = []): string =>
  embeds.reduce((named, embed) => {
    const { contentFragment, fileName } = embed;
    const name = shownName(fileName) || (embed.chatMessageEmbedType === 'UserMention' && textOf(embed));
    return contentFragment && name ? named.replaceAll(contentFragment, () => name) : named;
  }, text);
