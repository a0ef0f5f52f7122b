import { expect, it } from 'vitest';
import type { ChatRoomMessageInfo } from '#features/timeline/contract/entries';
import { roomEventText } from './room-event-text';

it.each<[ChatRoomMessageInfo, string]>([
  [
    { chatRoomMessageType: 'SubjectChange', displayName: 'Lena', subject: 'Umzug' },
    'SubjectChangedBy Lena Umzug',
  ],
  [{ chatRoomMessageType: 'SubjectChange', subject: 'Umzug' }, 'SubjectChanged Umzug '],
  [{ chatRoomMessageType: 'SubjectChange', displayName: 'Lena', subject: '' }, 'SubjectRemovedBy Lena '],
  [
    { chatRoomMessageType: 'Kicked', displayName: 'Emil', removedByDisplayName: 'Lena', subject: 'Streit' },
    'KickedBy Emil Lena',
  ],
  [{ chatRoomMessageType: 'Banned', displayName: 'Emil', reasonMsg: 'Streit' }, 'Banned Emil '],
  [{ chatRoomMessageType: 'Left', displayName: 'Emil', subject: 'Feierabend' }, 'Left Emil '],
])('never takes the reason for somebody who did it: %s', (info, expected) => {
  const { key, args } = roomEventText(info);
  expect([key.replace('room.', ''), ...args].join(' ')).toBe(expected);
});
