import { expect, it } from 'vitest';
import { ErrorMessage } from '#api/messages/envelope';
import { joinErrorOf } from './join-error';

it.each([
  ['not-authorized: password required', { reason: 'passwordRequired' }],
  [{ errorMessage: { msg: 'forbidden: user is banned' } }, { reason: 'banned' }],
  [
    { message: 'User must use registered nickname. Registered nick: Lena H' },
    { reason: 'wrongNickname', nickname: 'Lena H' },
  ],
  [
    ErrorMessage.of({ msg: 'the moon is full' }),
    { key: 'error.cannotJoinChatRoom.details', details: 'the moon is full' },
  ],
  [new Error('timeout waiting for self presence'), { key: 'error.cannotJoinChatRoom' }],
])('understands why a room is closed: %j', (error, expected) => {
  expect(joinErrorOf(error)).toMatchObject(expected);
});
