import { expect, it } from 'vitest';
import { CallParticipant } from '#api/messages/active-calls';
import { PersonPhoneStatusUpdate, RoutePhoneStatusUpdate } from '#api/messages/phone-status';
import { PresencePresenceStatus, PresenceUpdate } from '#api/messages/presence';
import { RouteBuddyListEntry } from '#api/messages/user-lists';
import { PersonPresence, RoutePresence } from '../contract/presence';
import { presenceSignOf } from './presence-sign';
import { describePresence, describeRoute } from './presence-text';

const texts = {
  getTranslation: (key: string, args: readonly unknown[] = []) => [key, ...args].join(' '),
} as never;
const off = { online: false };
const redirected = { redirected: true, redirectedToNumber: '120' };

it.each([
  [{ dnd: true }, 'Online', 'dnd', 'Homeoffice · people.phone.dnd'],
  [{}, 'Dnd', 'online', 'Homeoffice · people.chat.dnd'],
  [off, 'Online', 'chat', 'Homeoffice · presence.chat'],
  [{ dnd: true }, 'Dnd', 'dnd', 'Homeoffice'],
  [{ ...off, ...redirected }, 'Online', 'redirected', 'Homeoffice'],
  [{}, 'Away', 'away', 'Homeoffice'],
  [off, 'Dnd', 'dnd', 'Homeoffice'],
  // The server tells nothing of a telephone.
  [undefined, 'Online', 'online', 'Homeoffice'],
] as const)(
  'with the telephone %o and the chat %s, the sign is %s beside "%s"',
  (phone, chat, sign, words) => {
    const status = PresencePresenceStatus.of({
      online: true,
      status: chat === 'Online' ? undefined : chat,
      message: 'Homeoffice',
    });
    const phoneStatus = phone && PersonPhoneStatusUpdate.of({ online: true, ...phone });
    const presence = PresenceUpdate.of({ status });
    const david = new PersonPresence('david@orvane.example', 104, undefined, presence, 0, phoneStatus);
    expect([presenceSignOf(david), describePresence(david, texts)]).toEqual([sign, words]);
  },
);

const ringing = { ringing: true, ringingIncomingCall: true };

it.each([
  ['GroupRoute', ringing, 'people.ringing.by Ruth'],
  ['PersonRoute', { ...ringing, redirectedToNumber: '120' }, 'people.ringing.by Ruth'],
  // The line itself calls somebody.
  ['PersonRoute', { ringing: true }, 'Homeoffice'],
  ['GroupRoute', { talking: true }, 'people.line.agents 3'],
  ['PersonRoute', { talking: true }, 'people.talking.with Ruth'],
  ['PersonRoute', {}, 'Homeoffice'],
] as const)('a line of the kind %s with %o says "%s"', (routeType, phone, words) => {
  const callParticipant = CallParticipant.of({ displayName: 'Ruth', internalNumber: '131' });
  const status = { message: 'Homeoffice', routeStatus: 'Online', availableAgentCount: 3 } as const;
  const line = new RoutePresence(5)
    .withRouteBuddyListEntry(RouteBuddyListEntry.of({ routeType }))
    .withPhoneStatus(RoutePhoneStatusUpdate.of({ ...status, callParticipant, ...phone }));
  expect(describeRoute(line, texts)).toBe(words);
});
