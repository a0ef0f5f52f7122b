import { inject } from '@angular/core';
import { ChatMessage } from '#api/messages/chat-messages';
import { ChatService } from '#features/chat/contract/chat';
import type { ChatNotificationInfo } from '#ui/frame/contract/notification';
import { conversationOf } from '#ui/frame/notification';

/** Counts as read what notifications show, and nothing that came between them. Runs where `inject` works. */
export function messageReader(): (...shown: readonly ChatNotificationInfo[]) => void {
  const chat = inject(ChatService, { optional: true });
  return (...shown) => {
    const messages = shown.map((info) => {
      const { stableId, senderId, groupChat, timestamp: date } = info;
      return ChatMessage.of({ stableId, senderId, groupChat, date, sourceJid: conversationOf(info) });
    });
    chat?.markShown(messages);
  };
}
