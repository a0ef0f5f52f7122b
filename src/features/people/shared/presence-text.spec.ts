import { expect, it } from 'vitest';
import { PersonPhoneStatusUpdate } from '#api/messages/phone-status';
import { PresencePresenceStatus, PresenceUpdate } from '#api/messages/presence';
import { PersonPresence } from '../contract/presence';
import { presenceSignOf } from './presence-sign';
import { describePresence } from './presence-text';

const texts = { getTranslation: (key: string) => key } as never;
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
