import { expect, it } from 'vitest';
import { conferenceCallArray, createDocuCallData } from './sample-calls';

const texts = { getTranslation: (key: string) => key };
const now = 1_700_000_000_000;

const allowed = (info: object) =>
  Object.entries(info)
    .filter(([, on]) => on)
    .map(([name]) => name)
    .sort();

it.each([
  [{}, 'Ringing', 0, ['canAccept', 'canForward', 'canHangup']],
  [
    { camera: 'TRUE', keypad: 'yes' },
    'Ringing',
    0,
    ['canAccept', 'canAcceptWithVideo', 'canForward', 'canHangup'],
  ],
  [
    { callStatus: 'Open', journal: 'true' },
    'Open',
    now,
    [
      ...['canEditCallJournal', 'canForward', 'canHangup', 'canHold', 'canMuteLocal', 'canMuteRemote'],
      'currentWebRtcCall',
    ],
  ],
  [{ callStatus: 'hold' }, 'Hold', now - 600_000, ['canAccept', 'canForward', 'canHangup', 'localHold']],
] as const)('%j gives a call that can do what a page says', (parameters, state, openClientTime, actions) => {
  const call = createDocuCallData(texts, parameters, false, now);
  expect(call).toMatchObject({ state, openClientTime, callee: { me: true } });
  expect(allowed(call.callActionInfo)).toEqual(actions);
});

it('a conference may take place in a room', () => {
  const [call] = conferenceCallArray(texts, { conferenceRoom: 'True' }, now);
  expect(call).toMatchObject({
    caller: { displayName: 'tour.person.extra.name.2' },
    callee: {
      displayName: 'tour.person.room.name',
      pvxParticipant: { bridgeConferenceId: 'dokuConference' },
    },
  });
});
