import { describe, expect, it } from 'vitest';
import { type Call, type CallActionInfo, createCall, noActions } from '../../calls/contract/call-model';
import { callTime, shownState } from './call-state';
import { callTools } from './call-tools';

const call = (fields: Partial<Call>, actions: Partial<CallActionInfo> = {}) =>
  createCall({
    callId: '1',
    status: 'Open',
    personalCallDirection: 'Target',
    calls: [],
    silenced: false,
    onThisDevice: true,
    serverTimeDelta: 0,
    startClientTime: 1000,
    openClientTime: 2000,
    closeTime: 0,
    ...fields,
    callActionInfo: { ...noActions, ...actions },
  });
const ringing = { status: 'Connecting' } as const;
const here = { webrtcCallId: 1 };

describe('a card', () => {
  it.each<[string, Call, object]>([
    ['somebody calls', call(ringing), { look: 'is-ringing', key: 'callCard.ringing.Incoming' }],
    [
      'the user calls',
      call({ ...ringing, personalCallDirection: 'Source' }),
      { look: 'is-ringing', key: 'callCard.ringing.Outgoing' },
    ],
    ['they talk', call({}), { look: 'is-active', key: 'callCard.open', since: 2000 }],
    ['the user holds', call({}, { localHold: true }), { look: 'is-hold', key: 'callCard.held', since: 2000 }],
    [
      'the other side holds',
      call({}, { remoteHold: true }),
      { look: 'is-hold', key: 'callCard.remoteHeld', since: 2000 },
    ],
    [
      'nobody had time',
      call({ status: 'Closed', closeReason: 'Busy' }),
      { look: 'is-over', key: 'callCard.ended.busy' },
    ],
    [
      'it was all said',
      call({ status: 'Closed', closeReason: 'RemoteHangup' }),
      { look: 'is-over', key: 'callCard.ended.normal' },
    ],
  ])('says that %s', (_name, shown, expected) => {
    expect(shownState(shown)).toEqual(expected);
  });

  it.each([
    [-5, '00:00'],
    [252_000, '04:12'],
    [3_852_999, '1:04:12'],
  ])('counts %i ms as %s', (msecs, expected) => {
    expect(callTime(msecs)).toBe(expected);
  });

  const partner = call({ callId: '2' });
  it.each<[string, Call, readonly Call[], boolean, string]>([
    ['rings', call({ ...ringing, silenced: true }, { canForward: true }), [], true, 'silence+ forward'],
    [
      'is open here',
      call(here, { canUnmuteLocal: true, muteLocal: true, canHold: true, canEnableCamera: true }),
      [],
      true,
      'mute+ hold keypad camera',
    ],
    ['shows no pictures in this window', call(here, { canEnableCamera: true }), [], false, 'keypad'],
    [
      'is open at the desk phone',
      call({}, { canMoveToDevice: true, canRecordStop: true, recording: true }),
      [],
      true,
      'record+ move',
    ],
    ['is one of two', call(here), [partner], true, 'keypad conference'],
    ['is alone with one that rings', call(here), [call({ ...ringing, callId: '2' })], true, 'keypad'],
  ])('offers what is possible, when the call %s', (_name, shown, others, pictures, expected) => {
    const tools = callTools(shown, others, pictures);
    expect(tools.map(({ name, pressed }) => name + (pressed ? '+' : '')).join(' ')).toBe(expected);
  });
});
