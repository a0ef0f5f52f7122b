import type { ChatRoomUserConfigChange } from '#api/messages/chat-rooms';
import {
  type ChatMessageData,
  isForOwnMessage,
  isReactionNotice,
} from '#features/chat/contract/chat-message';
import { JidHelper } from '#foundation/contract/jids';

type Wishes = Partial<Pick<ChatRoomUserConfigChange, 'notificationFlags' | 'notificationStyle'>>;

/** Whether the user wants to be told of a message in a room, which counts as unread either way. */
export function isWished(
  message: ChatMessageData,
  { notificationFlags: flags, notificationStyle: style = 'All' }: Wishes = {},
  ownJid = '',
): boolean {
  const { replyToJid, text = '' } = message;
  if (isReactionNotice(message)) {
    const isOwn = isForOwnMessage(message, ownJid);
    return flags ? flags.notifyOnReactToAll || (flags.notifyOnReactToOwn && isOwn) : isOwn;
  }
  const answersOwn = JidHelper.bareJidEquals(replyToJid, ownJid);
  const isForUser = answersOwn || text.toLowerCase().includes(`@${JidHelper.getBareJidLowerCase(ownJid)}`);
  const [all, mentions] = flags
    ? [flags.notifyOnAll, flags.notifyOnMention]
    : [style === 'All', style !== 'None'];
  return all || (mentions && isForUser);
}
