import { expect, it } from 'vitest';
import { PersonPhoneStatusUpdate } from '#api/messages/phone-status';
import { PersonPresence } from '../contract/presence';
import { reachabilityOf } from './reachability';

it.each([
  ['Rings', {}],
  ['Silent', { dnd: true }],
  // Wherever calls go, it does not matter what the phone would do.
  ['Redirected', { dnd: true, redirected: true, redirectedToNumber: '120' }],
  ['VoiceMail', { online: false, redirected: true }],
  ['NoPhone', { online: false }],
  ['Rings', { talking: true }],
  ['Busy', { talking: true, busyWhileTalking: true }],
] as const)('a call for the user: %s with %o', (expected, phone) => {
  const status = PersonPhoneStatusUpdate.of({ online: true, ...phone });
  const me = new PersonPresence('anna@orvane.example', 102, undefined, undefined, 0, status);
  expect(reachabilityOf(me, { connected: true, hasPhones: true })).toBe(expected);
  expect(reachabilityOf(me, { connected: false, hasPhones: true })).toBe('NoConnection');
});
