import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { DataEventDispatcher } from '#foundation/contract/events';
import { CallKeysServiceImpl } from './call-keys';

beforeEach(() => void vi.useFakeTimers());
afterEach(() => void vi.useRealTimers());

interface Situation {
  readonly rings?: boolean;
  readonly held?: boolean;
  readonly current?: { readonly muted: boolean };
  /** The server or the phone refuses. */
  readonly refused?: boolean;
}

type Key = 'accept' | 'hangUp' | 'toggleMute';

it.each<[Key, string, Situation, readonly string[]]>([
  ['accept', 'a ringing call', { rings: true, held: true }, ['acceptRinging']],
  ['accept', 'a held call when none rings', { held: true }, ['acceptRinging', 'unhold']],
  ['accept', 'nothing when there is none', {}, ['acceptRinging']],
  ['hangUp', 'the current call', { current: { muted: false } }, ['hangupCurrentCall']],
  ['hangUp', 'only what rings', { rings: true, current: { muted: false } }, ['rejectRinging']],
  [
    'hangUp',
    'nothing else when that fails',
    { rings: true, refused: true, current: { muted: false } },
    ['rejectRinging'],
  ],
  ['toggleMute', 'an open microphone', { current: { muted: false } }, ['muteLocal']],
  ['toggleMute', 'a muted one', { current: { muted: true } }, ['unmuteLocal']],
  ['toggleMute', 'nothing without a call', {}, []],
])('%s means %s', async (key, _, { rings = false, held, current, refused }, expected) => {
  const done: string[] = [];
  const action =
    (name: string, answer = true) =>
    async () => {
      done.push(name);
      if (refused) throw new Error('Refused');
      return answer;
    };
  const call = current && { callActionInfo: { muteLocal: current.muted } };
  const keys = new CallKeysServiceImpl({
    ringingWebRtc: new DataEventDispatcher(rings),
    ringingNonWebRtc: new DataEventDispatcher(false),
    heldWebRtcCall: new DataEventDispatcher(held ? {} : undefined) as never,
    currentWebRtcCall: new DataEventDispatcher(call) as never,
    acceptRinging: action('acceptRinging', rings),
    rejectRinging: action('rejectRinging'),
    hangupCurrentCall: action('hangupCurrentCall'),
    unhold: action('unhold'),
    muteLocal: action('muteLocal'),
    unmuteLocal: action('unmuteLocal'),
  });
  keys[key]();
  await vi.advanceTimersByTimeAsync(0);
  expect(done).toEqual(expected);
});
