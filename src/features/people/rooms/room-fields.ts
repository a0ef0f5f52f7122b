import type { ChatRoomAccess, ChatRoomAdminInfo, ChatRoomInfo } from '#api/messages/chat-rooms';

export type Access = keyof Pick<
  ChatRoomAdminInfo,
  | 'visibilityAccess'
  | 'joinAccess'
  | 'voiceAccess'
  | 'participantListAccess'
  | 'participantJidAccess'
  | 'presenceAccess'
  | 'inviteAccess'
  | 'privateMessageAccess'
  | 'subjectChangeAccess'
  | 'historyAccess'
>;

export const accesses: readonly Access[] = [
  'visibilityAccess',
  'joinAccess',
  'voiceAccess',
  'participantListAccess',
  'participantJidAccess',
  'presenceAccess',
  'inviteAccess',
  'privateMessageAccess',
  'subjectChangeAccess',
  'historyAccess',
];

/** Who can be allowed something, from many to few. */
export const everybody = [
  'Anyone',
  'Internal',
  'Members',
  'UsersWithVoice',
  'Moderators',
  'Admins',
  'Owners',
] as const;

/** Only those who manage a room know its rules. */
export const mayBeOpenToAll = (access: ChatRoomAccess | undefined) =>
  !access || access === 'Anyone' || access === 'Internal';

/** What somebody may change: everything, what the room talks about, or nothing. */
export type RoomPrivilege = 'all' | 'subject' | 'none';

export const privilegeIn = (
  room: Pick<ChatRoomInfo, 'adminAccess' | 'subjectChangeAccess'>,
): RoomPrivilege => (room.adminAccess ? 'all' : room.subjectChangeAccess ? 'subject' : 'none');
