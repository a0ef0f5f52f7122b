import { inject } from '@angular/core';
import { ChatMessage } from '#api/messages/chat-messages';
import { ChatService } from '#features/chat/contract/chat';
import type { ChatNotificationInfo } from '#ui/frame/contract/notification';
import { conversationOf } from '#ui/frame/notification';

/** Counts the message of a notification, and those before it, as read. Runs where `inject` works. */
export function messageReader(): (info: ChatNotificationInfo) => void {
  const chat = inject(ChatService, { optional: true });
  return (info) => {
    const { stableId, senderId, groupChat, timestamp: date } = info;
    chat?.markRead(ChatMessage.of({ stableId, senderId, groupChat, date, sourceJid: conversationOf(info) }));
  };
}
