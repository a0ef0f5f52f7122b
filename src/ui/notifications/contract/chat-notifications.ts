import type { ChatMessage, ChatMessageUpdate } from '../../../api/messages/chat-messages';
import type { ChatNotificationInfo, NotificationText } from './notification';

/** Who is meant, and in which room. */
export type ChatNotificationSource = Omit<
  ChatNotificationInfo,
  'stableId' | 'senderId' | 'isReaction' | 'chatNotificationType'
>;

export type PresenceTransition = 'online' | 'away' | 'offline';

/** What happens in chats, told wherever the user looks. */
export abstract class ChatNotificationService {
  /** Waits a moment, as the message may be read, changed or taken back at once. */
  abstract publishChatMessage(message: ChatMessage | string, source: ChatNotificationSource): void;
  abstract publishChatMessageUpdate(update: ChatMessageUpdate): void;
  /** A withdrawn invitation is only told. */
  abstract publishChatRoomInvite(
    line: NotificationText,
    source: ChatNotificationSource,
    withdrawn: boolean,
  ): void;
  /** Somebody asks to see the user's presence. */
  abstract publishChatBuddyInvitation(source: ChatNotificationSource): void;
  abstract publishOnlineNotification(transition: PresenceTransition, source: ChatNotificationSource): void;
  /** Takes back what the user has read by now; without a stable id, all of that person or room. */
  abstract markRead(jid: string, stableId?: string): void;
}
