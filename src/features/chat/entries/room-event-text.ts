import type { ChatRoomMessageInfo } from '#features/timeline/contract/entries';

/** The key of a text with what it names. */
export interface EventText {
  readonly key: string;
  readonly args: readonly [string, string];
}

/** What happened in a room, as far as it is known who did it. */
export function roomEventText(info: ChatRoomMessageInfo): EventText {
  const { chatRoomMessageType: type, displayName: name = '', subject = '', removedByDisplayName = '' } = info;
  const isChange = type === 'SubjectChange';
  const key = isChange ? `room.Subject${subject ? 'Changed' : 'Removed'}` : `room.${type}`;
  switch (type) {
    case 'SubjectChange':
      return name ? { key: `${key}By`, args: [name, subject] } : { key, args: [subject, ''] };
    case 'Kicked':
    case 'Banned':
      return { key: removedByDisplayName ? `${key}By` : key, args: [name, removedByDisplayName] };
    default:
      return { key, args: [name, ''] };
  }
}
