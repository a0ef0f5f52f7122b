import { expect, it } from 'vitest';
import { CallParticipant } from '#api/messages/active-calls';
import { type Call, createCall, createParty, noActions } from '#features/calls/contract/call-model';
import { CallSelectionHelper } from './call-selection';

/** "a:here" is a call on this device, "b:conference" one of a conference, "c:left" one that the user has left. */
const calls = (text: string): Call[] =>
  text.split(' ').map((word, start) => {
    const [callId = '', how = ''] = word.split(':');
    const conferenceId = /conference|left/.test(how) ? 'room' : undefined;
    const status = how.includes('left') ? 'Closed' : 'Open';
    const participant = CallParticipant.of({ conferenceId });
    return createCall({
      callId,
      status: 'Open',
      calls: [],
      silenced: false,
      onThisDevice: true,
      serverTimeDelta: 0,
      startClientTime: start,
      openClientTime: 0,
      closeTime: 0,
      caller: createParty({ me: true, caller: true, status, pvxParticipant: participant }),
      webrtcCallId: how.includes('here') ? 1 : undefined,
      callActionInfo: { ...noActions, currentWebRtcCall: how.includes('here') },
    });
  });

it.each<[string, readonly (readonly [calls: string, picked?: string])[], string | undefined]>([
  ['the only call', [['a']], 'a'],
  ['none of two', [['a b']], undefined],
  ['the one that the user picked', [['a b', 'b']], 'b'],
  [
    'a call that comes to this device',
    [
      ['a b', 'b'],
      ['a:here b', 'b'],
    ],
    'a',
  ],
  [
    'the pick again after that',
    [
      ['a:here b', 'b'],
      ['a:here b', 'b'],
    ],
    'b',
  ],
  ['the newest call of the only conference', [['a:conference b:conference']], 'b'],
  [
    'the one that is here, of a conference',
    [['a:conference+here b:conference'], ['a:conference+here b:conference']],
    'a',
  ],
  ['no conference that the user has left', [['a:left b', 'a']], 'b'],
])('the screen shows %s', (_what, steps, expected) => {
  const selection = new CallSelectionHelper();
  const found = steps.map(([list, picked]) => selection.findSelectedCall(calls(list), picked));
  expect(found.at(-1)?.callId).toBe(expected);
});
