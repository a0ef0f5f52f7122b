import { ChatRoomAdminInfo, ChatRoomInfo } from '#api/messages/chat-rooms';

/** A new room: colleagues see it and may enter, everybody in it may talk. */
export function createDefaultChatRoomInfo(name: string, locale: string): ChatRoomInfo {
  return ChatRoomInfo.of({
    name,
    locale,
    adminInfo: ChatRoomAdminInfo.of({
      logging: true,
      visibilityAccess: 'Internal',
      joinAccess: 'Internal',
      voiceAccess: 'Anyone',
      participantListAccess: 'Anyone',
      participantJidAccess: 'Internal',
      presenceAccess: 'Members',
      inviteAccess: 'Members',
      privateMessageAccess: 'Members',
      subjectChangeAccess: 'Anyone',
      historyAccess: 'Members',
    }),
  });
}
