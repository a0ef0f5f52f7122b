import type { Data } from '../../../api/contract/messages';
import type { ChatMessage, ChatMessageUpdate } from '../../../api/messages/chat-messages';
import type { NotificationText } from '../contract/notification';

/** A message in one line. What it shows beside its text is named, as pictures have no room here. */
export function lineOfMessage(message: Data<ChatMessage> | Data<ChatMessageUpdate>): NotificationText {
  const { todo, vote, chatMessageEmbeds } = message;
  if (todo) return { key: 'chatMessage.special.addedTodo' };
  if (vote) return { key: 'chatMessage.special.createdPoll' };
  const text = 'plainText' in message ? message.plainText : message.text;
  const files = chatMessageEmbeds?.flatMap(({ fileName }) => fileName || []) ?? [];
  return { msg: withNames(text ?? '', chatMessageEmbeds) || files.join(', ') };
}

/** Whoever is mentioned stands in the text by address; the server adds the name. */
const withNames = (text: string, embeds: Data<ChatMessage>['chatMessageEmbeds'] = []): string =>
  embeds.reduce(
    (named, { chatMessageEmbedType, contentFragment, title }) =>
      chatMessageEmbedType === 'UserMention' && contentFragment && title
        ? named.replaceAll(contentFragment, () => title)
        : named,
    text,
  );
