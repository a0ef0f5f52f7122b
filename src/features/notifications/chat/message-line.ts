import type { Data } from '#api/contract/messages';
import type { ChatMessage, ChatMessageUpdate } from '#api/messages/chat-messages';
import { textOf } from '#features/chat/shared/message-parts';
import type { NotificationText } from '#ui/frame/contract/notification';

/** A message in one line. What it shows beside its text is named, as pictures have no room here. */
export function lineOfMessage(message: Data<ChatMessage> | Data<ChatMessageUpdate>): NotificationText {
  const { todo, vote, chatMessageEmbeds } = message;
  if (todo) return { key: 'chatMessage.special.addedTodo' };
  if (vote) return { key: 'chatMessage.special.createdPoll' };
  const text = 'plainText' in message ? message.plainText : message.text;
  const files = chatMessageEmbeds?.flatMap(({ fileName }) => fileName || []) ?? [];
  return { msg: withNames(text ?? '', chatMessageEmbeds) || files.join(', ') };
}

/** People and files stand in the text by their addresses; the server adds the names. */
const withNames = (text: string, embeds: Data<ChatMessage>['chatMessageEmbeds'] = []): string =>
  embeds.reduce((named, embed) => {
    const { contentFragment, fileName } = embed;
    const name = fileName || (embed.chatMessageEmbedType === 'UserMention' && textOf(embed));
    return contentFragment && name ? named.replaceAll(contentFragment, () => name) : named;
  }, text);
