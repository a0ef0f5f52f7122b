import type { Data } from '#api/contract/messages';
import type { ChatMessage, ChatMessageUpdate } from '#api/messages/chat-messages';
import type { ChatNotificationInfo, NotificationText } from '#ui/frame/contract/notification';

/** Who is meant, and in which room. */
export type ChatNotificationSource = Omit<ChatNotificationInfo, 'stableId' | 'senderId' | 'isReaction'>;

/** What somebody has become. */
export type PresenceTransition = 'online' | 'away' | 'offline';

/**
 * What happens in chats, told wherever the user looks. Notifications of messages that were read or deleted go by
 * themselves.
 */
export abstract class ChatNotificationService {
  /** Waits a moment, as another device may show that the message is read. */
  abstract publishChatMessage(message: Data<ChatMessage> | string, source: ChatNotificationSource): void;
  abstract publishChatMessageUpdate(update: Data<ChatMessageUpdate>): void;
  /** That somebody has declined the user's own invitation is only told. */
  abstract publishChatRoomInvite(
    line: NotificationText,
    source: ChatNotificationSource,
    declined: boolean,
  ): void;
  /** Somebody asks to see the user's presence. */
  abstract publishChatBuddyInvitation(source: ChatNotificationSource): void;
  abstract publishOnlineNotification(transition: PresenceTransition, source: ChatNotificationSource): void;
}
