import type { ChatRoomMessageInfo } from '#features/timeline/contract/entries';

/** The key of a text with what it names. */
export interface EventText {
  readonly key: string;
  readonly args: readonly [string, string];
}

/** What happened in a room, as far as it is known who did it. */
export function roomEventText(info: ChatRoomMessageInfo): EventText {
  const { chatRoomMessageType: type, displayName: name = '', subject = '', removedByDisplayName = '' } = info;
  const key = `room.${type}`;
  switch (type) {
    case 'SubjectChange': {
      const change = subject ? 'room.SubjectChanged' : 'room.SubjectRemoved';
      return name ? { key: `${change}By`, args: [name, subject] } : { key: change, args: [subject, ''] };
    }
    case 'Kicked':
    case 'Banned':
      return { key: removedByDisplayName ? `${key}By` : key, args: [name, removedByDisplayName] };
    default:
      return { key, args: [name, ''] };
  }
}
