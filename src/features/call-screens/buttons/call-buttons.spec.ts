import { describe, expect, it } from 'vitest';
import { ActiveCall, CallJournal, CallParticipant } from '#api/messages/active-calls';
import english from '#assets/i18n/en/call-screens.json';
import {
  type Call,
  type CallActionInfo,
  createCall,
  createParty,
  noActions,
} from '#features/calls/contract/call-model';
import { deviceTypeIcons } from '#features/calls/shared/dial-target';
import { callPartyDisplayToActiveCallParticipantData } from '#features/webrtc/contract/active-call';
import { withConferenceMembers } from '../conference/joined-members';
import { otherMembers } from '../conference/other-members';
import { callTime, justificationOf, numberToShow, shownState, shownTime } from '../shared/call-state';
import {
  type ButtonSurroundings,
  buttons,
  type CallButton,
  type CallButtonInfo,
  callButtons,
  divideButtons,
  withGone,
} from './call-buttons';
import { partnersOf } from './partners';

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

it.each([
  ['stands beside a name', { displayName: 'Bert', internalNumber: '12', externalNumber: '0301234512' }, '12'],
  ['is not said twice', { displayName: '+49 30 12345', externalNumber: '03012345' }, ''],
  ['stays unknown', { anonymous: true, externalNumber: '03012345' }, ''],
])('a number %s', (_, party, shown) => {
  expect(numberToShow(createParty(party))).toBe(shown);
});

describe('a card', () => {
  it.each<[string, Call, object]>([
    ['somebody calls', call(ringing), { look: 'is-ringing', key: 'callCard.ringing.Incoming', since: 1000 }],
    [
      'the user calls',
      call({ ...ringing, personalCallDirection: 'Source' }),
      { look: 'is-ringing', key: 'callCard.ringing.Outgoing', since: 1000 },
    ],
    [
      'a call of others rings',
      call({ ...ringing, personalCallDirection: undefined }),
      { look: 'is-ringing', key: 'callCard.ringing.Outgoing', since: 1000 },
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
      call({ status: 'Closed', closeReason: 'Busy', openClientTime: 0 }),
      { look: 'is-over', key: 'callCard.ended.busy' },
    ],
    [
      'it broke off',
      call({ status: 'Closed', closeReason: 'Failed' }),
      { look: 'is-over', key: 'callCard.ended.brokenOff' },
    ],
    [
      'somebody else has answered',
      call({ status: 'Closed', closeReason: 'OtherHangup', openClientTime: 0 }),
      { look: 'is-over', key: 'callCard.ended.taken' },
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

describe('the time of a call', () => {
  const ended = (openClientTime: number, endClientTime: number) => ({
    ...call({ status: 'Closed' }),
    openClientTime,
    endClientTime,
  });

  it.each([
    ['is all that it took, once it is over', ended(1000, 66_000), '01:05'],
    ['is nothing for a moment', ended(1000, 1900), undefined],
    ['is nothing when nobody answered', ended(0, 66_000), undefined],
  ])('%s', (_, shown, expected) => expect(shownTime(shown, 999_000)).toBe(expected));
});

it.each([
  ['Anlass: Angebot 47', 'Angebot 47'],
  [' Reason: offer', 'offer'],
  ['Kein Anlass: nichts', undefined],
])('of the note "%s", the reason is %s', (details, expected) => {
  const calls = [ActiveCall.of({ callJournal: CallJournal.of({ details }) })];
  expect(justificationOf(call({ calls }))).toBe(expected);
});

it('names everybody else in a conference once, though one of them has called all others', () => {
  const party = (displayName: string, fields = {}) =>
    createParty({
      me: displayName === 'Lena',
      caller: displayName === 'Anna',
      callId: '1',
      status: 'Open',
      displayName,
      pvxParticipant: CallParticipant.of({ conferenceId: 'c' }),
      ...fields,
    });
  const anna = party('Anna');
  const others = [party('Lena'), party('Jonas'), party('David', { status: 'Closed' })];
  const calls = others.map((callee) => call({ caller: anna, callee }));
  expect(otherMembers(calls).map(({ displayName }) => displayName)).toEqual(['Anna', 'Jonas']);
});

it('the room that somebody has called by a desk phone is none of those in it', () => {
  const party = (displayName: string, conferenceDevice?: boolean) =>
    createParty({
      displayName,
      me: displayName === 'Lena',
      pvxParticipant: CallParticipant.of({ conferenceId: 'c', conferenceDevice }),
    });
  const room = party('Support', true);
  const calls = ['Lena', 'Anna'].map((name) => call({ caller: party(name), callee: room }));
  const others = [callPartyDisplayToActiveCallParticipantData('1', room)];
  const shown = withConferenceMembers({ others }, { ...calls[0]!, conferenceId: 'c' }, calls).others;
  expect(shown.map(({ callParty }) => callParty.displayName)).toEqual(['Anna']);
});

it('callers from outside have one place each, whatever is known of them', () => {
  const outside = (fields: Parameters<typeof createParty>[0]) => createParty({ caller: true, ...fields });
  const pvxParticipant = CallParticipant.of({ conferenceId: 'c' });
  const [known, hidden] = [{ externalNumber: '+494315550120' }, { anonymous: true }];
  const callers = [{ ...known, displayName: 'Mara' }, hidden, hidden];
  const calls = callers.map((fields, i) =>
    call({
      caller: outside({ ...fields, callId: `${i}`, pvxParticipant }),
      callee: createParty({ me: true }),
    }),
  );
  const others = [known, hidden, hidden].map((fields, i) =>
    callPartyDisplayToActiveCallParticipantData(`${i + 2}`, outside(fields)),
  );
  const shown = withConferenceMembers({ others }, calls[0]!, calls).others;
  expect(shown.map(({ id, callParty }) => [id, callParty.displayName])).toEqual([
    ['2', 'Mara'],
    ['3', undefined],
    ['4', undefined],
  ]);
});

it.each<[string, 'Connect' | 'Conference', string]>([
  ['be connected with single calls only', 'Connect', '2'],
  ['become a conference with them, or join one', 'Conference', '2 3'],
])('a call can %s', (_, way, partners) => {
  const talk = (callId: string, conferenceId?: string) => {
    const callee = createParty({ pvxParticipant: CallParticipant.of({ conferenceId }) });
    return call({ callId, caller: createParty({ me: true }), callee });
  };
  const calls = [talk('1'), talk('2'), talk('3', 'room'), talk('4', 'room')];
  const found = partnersOf(calls[0]!, way, calls);
  expect(found.map(({ callId }) => callId).join(' ')).toBe(partners);
});
