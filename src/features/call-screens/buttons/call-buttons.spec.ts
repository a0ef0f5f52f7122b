import { describe, expect, it } from 'vitest';
import { ActiveCall } from '#api/messages/active-calls';
import english from '#assets/i18n/en/call-screens.json';
import { type Call, type CallActionInfo, noActions } from '#features/calls/contract/call-model';
import { deviceTypeIcons } from '#features/calls/shared/dial-target';
import { call } from '../testing';
import {
  type ButtonSurroundings,
  buttons,
  type CallButton,
  type CallButtonInfo,
  callButtons,
  divideButtons,
  withGone,
} from './call-buttons';

const ringing = { status: 'Connecting' } as const;
const here = { webrtcCallId: 1 };

describe('a card', () => {
  const alone = { canConnectWithAnyCall: false, canCreateConference: false };
  it.each<[string, Call, Partial<ButtonSurroundings>, string]>([
    ['rings', call({ ...ringing, silenced: true }, { canForward: true }), {}, 'Forward SilenceRinging+'],
    [
      'is open here',
      call(here, {
        canUnmuteLocal: true,
        muteLocal: true,
        canHold: true,
        canEnableCamera: true,
        canSendDtmf: true,
      }),
      {},
      'MuteLocal+ ToggleHold Keypad Camera Devices…',
    ],
    [
      'rings at the other end',
      call({ ...here, ...ringing, personalCallDirection: 'Source' }),
      { mediaTypes: ['Audio', 'Video'], canChat: true },
      'MuteLocal- ToggleHold- Forward- Keypad- Camera- Sound- Chat',
    ],
    [
      'was just answered',
      call({ ...here, ...ringing }, { canForward: true }),
      { isAnswering: true, mediaTypes: ['Audio', 'Video'] },
      'MuteLocal- ToggleHold- Forward- Keypad- Camera- Sound-',
    ],
    [
      'was just answered, and opens at the desk phone',
      call(ringing, { canForward: true }),
      { isAnswering: true, mediaTypes: ['Audio', 'Video'], device: 'Phone' },
      'MuteLocal- Forward- Sound-',
    ],
    [
      'has just begun, and can send no pictures',
      call(here, { canForward: true }),
      { mediaTypes: ['Audio'] },
      'MuteLocal- ToggleHold- Forward Keypad- Sound- Devices…',
    ],
    [
      'is open at the desk phone',
      call({}, { canMoveToDevice: true, canRecordStop: true, recording: true }),
      {},
      'MoveDevice Record+…',
    ],
    [
      'is one of two',
      call(here, { canHold: true }),
      { canCreateConference: true },
      'ToggleHold Keypad- Conference Devices…',
    ],
    [
      'waits while the user calls somebody else',
      call(here, { canHold: true, canEditCallJournal: true }),
      { partnerComes: true },
      'ToggleHold Keypad- Connect- Conference- Journal Devices…',
    ],
    [
      'is a fax',
      call(
        { calls: [ActiveCall.of({ fax: true })] },
        { canHold: true, canForward: true, canEditCallJournal: true },
      ),
      { canConnectWithAnyCall: true },
      'Journal',
    ],
  ])('offers what is possible, when the call %s', (_name, shown, around, expected) => {
    const buttons = callButtons(shown, { ...alone, ...around });
    const marks = ({ active, disabled, seldom }: CallButtonInfo) =>
      [active && '+', disabled && '-', seldom && '…'].filter(Boolean).join('');
    expect(buttons.map((button) => button.type + marks(button)).join(' ')).toBe(expected);
  });

  it('has a text for each button, and for its failure', () => {
    const failures = (type: string, { failure }: CallButton) =>
      failure
        ? [
            failure(noActions),
            failure({ ...noActions, muteLocal: true, recording: true, transcribing: true }),
          ]
        : [type];
    const keys = Object.entries(buttons).flatMap(([type, button]) => [
      ...(type === 'MoveDevice'
        ? Object.keys(deviceTypeIcons).map((device) => `callCard.tool.MoveDevice.${device}`)
        : [`callCard.tool.${type}`]),
      ...(typeof button.press === 'string'
        ? []
        : failures(type, button).map((what) => `call.${what}.failed`)),
    ]);
    expect(keys.filter((key) => !(key in english))).toEqual([]);
  });

  it('leaves each button in its place for as long as the call runs', () => {
    const row = (actions: Partial<CallActionInfo>) =>
      callButtons(call(here, { canHold: true, ...actions }), alone);
    const before = row({ canMuteLocal: true, canRecordStart: true });
    const after = withGone(row({}), before);
    expect(after.map(({ type, disabled }) => type + (disabled ? '-' : '')).join(' ')).toBe(
      'MuteLocal- ToggleHold Keypad- Devices',
    );
    // Heard again from another computer.
    const [muted] = withGone(row({}), row({ canUnmuteLocal: true, muteLocal: true }));
    expect(muted).toMatchObject({ type: 'MuteLocal', icon: 'mic', active: false, disabled: true });
  });

  it.each([
    [3, false, 'abc', ''],
    [3, true, 'ab', 'c'],
    [2, false, 'a', 'bc'],
    [0, false, '', 'abc'],
  ])('with %i places and other commands (%s) shows "%s" and hides "%s"', (places, hasMore, main, more) => {
    const buttons = [...'abc'].map((name) => ({ name, seldom: false }));
    const names = (some: readonly { name: string }[]) => some.map(({ name }) => name).join('');
    const divided = divideButtons(buttons, places, hasMore);
    expect([names(divided.main), names(divided.more)]).toEqual([main, more]);
  });
});
