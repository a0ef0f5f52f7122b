import { describe, expect, it } from 'vitest';
import { type ActiveCall, CallParticipant } from '#api/messages/active-calls';
import { CallForwardSettings, type ForwardAction } from '#api/messages/call-actions';
import type { WebRtcCallInfo } from '#features/webrtc/contract/webrtc';
import type { CallActionInfo } from '../contract/call-model';
import { createParty } from '../model/party';
import { deskPhone, leg, me, openLeg, ownPhone, serverCall, setUpCalls, webRtcSettings } from '../testing';
import { type ActionQuestion, getCallActionInfo } from './action-flags';
import { type AnswerQuestion, isAnswerAllowed, type Leg } from './answer-permissions';
import { getCallForwardSettings, getDialoutSettings } from './dial-settings';
import { canEndConference } from './end-conference';
import { getEndPointId } from './end-points';
import { type AutoAnswer, ownDevice } from './own-device';
import { type CallFilter, ownActiveCallsForNotification } from './visibility';

const truthy = (flags: object) =>
  Object.entries(flags)
    .filter(([, on]) => on)
    .map(([name]) => name)
    .join(' ');

const able = (info: WebRtcCallInfo, fields: Partial<Leg> = {}): Leg => ({
  info,
  canAnswer: ['Audio', 'Video'],
  canResume: ['Video', 'Screen'],
  ...fields,
});

const device = (type: 'WebRTC' | 'Phone' | 'Mobile', fields = {}) => ({
  type,
  deviceIds: [101],
  activeRouteId: 1001,
  answersByItself: false,
  ...fields,
});

describe('whether a call can be taken', () => {
  const ringingAt = (...activeDeviceIds: number[]) => CallParticipant.of({ activeDeviceIds, routeId: 1001 });
  const question = { status: 'Connecting', call: serverCall(), device: device('WebRTC') } as const;

  it.each<[string, Partial<AnswerQuestion>, string]>([
    ['rings here', { leg: able(leg()) }, 'answerAllowed answerWithVideoAllowed'],
    ['rings here, without a picture', { leg: able(leg(), { canAnswer: ['Audio'] }) }, 'answerAllowed'],
    ['is the own one', { leg: able(leg({ outbound: true })) }, ''],
    ['is the own one at another phone', { call: serverCall({ personalCallDirection: 'Source' }) }, ''],
    ['rings at a desk phone', { own: ringingAt(151) }, 'answerAllowed'],
    ['rings just where the user would take it', { own: ringingAt(101) }, ''],
    [
      'goes to a device that answers by itself',
      { own: ringingAt(101), device: device('Phone', { answersByItself: true }) },
      'answerAllowed',
    ],
    ['has come to a machine', { own: CallParticipant.of({ faxDevice: true }) }, ''],
    ['comes from no line', { own: CallParticipant.of({ activeDeviceIds: [101] }) }, 'answerAllowed'],
    [
      'is open here',
      { status: 'Open', leg: able(openLeg()) },
      'moveToDeviceWithVideoAllowed enableScreenAllowed',
    ],
    [
      'is open at a desk phone',
      { status: 'Open', openOn: 'Phone' },
      'moveToDeviceAllowed moveToDeviceWithVideoAllowed',
    ],
    [
      'is open at a desk phone, for a mobile',
      { status: 'Open', openOn: 'Phone', device: device('Mobile') },
      'moveToDeviceAllowed',
    ],
    ['is open where it should be', { status: 'Open', openOn: 'Mobile', device: device('Mobile') }, ''],
    ['is over', { status: 'Closed' }, ''],
  ])('when it %s', (_name, fields, expected) => {
    expect(truthy(isAnswerAllowed({ ...question, ...fields }))).toBe(expected);
  });

  it.each<[string, AutoAnswer, boolean, boolean]>([
    ['as the user wants', {}, true, true],
    ['unless the administrator forbids it', { prescribed: false }, true, false],
    ['if the administrator wants it', { prescribed: true }, false, true],
    ['never in the shell of a phone', { prescribed: true, phoneShell: true }, true, false],
  ])('by itself %s', (_name, autoAnswer, autoAnswerAllowed, expected) => {
    const settings = { ...webRtcSettings, autoAnswerAllowed };
    expect(ownDevice(settings, [], autoAnswer).answersByItself).toBe(expected);
  });
});

describe('the buttons', () => {
  const record = (fields: Partial<ActiveCall> = {}) =>
    serverCall({ status: 'Open', redirectAllowed: true, ...fields });
  const none = {
    answerAllowed: false,
    answerWithVideoAllowed: false,
    moveToDeviceAllowed: false,
    moveToDeviceWithVideoAllowed: false,
    enableScreenAllowed: false,
  };
  const question: ActionQuestion = { status: 'Open', own: true, permissions: none };

  it.each<[string, Partial<ActionQuestion>, string]>([
    [
      'of a ringing call',
      {
        status: 'Connecting',
        permissions: { ...none, answerAllowed: true, answerWithVideoAllowed: true },
        leg: able(leg()),
        call: serverCall(),
      },
      'canAccept canAcceptWithVideo canHangup hangupIsReject canReject',
    ],
    [
      'of an own call that nobody has answered',
      { status: 'Connecting', permissions: none, leg: able(leg({ outbound: true })) },
      'canHangup',
    ],
    [
      'of a call here',
      {
        leg: able(openLeg({ canMuteLocal: true })),
        permissions: { ...none, enableScreenAllowed: true },
        call: record(),
      },
      'canHangup canForward canHold canMuteLocal canEnableScreenSharing currentWebRtcCall canSendDtmf',
    ],
    [
      'of a call that the user holds',
      {
        leg: able(
          openLeg({ localHold: true, canHold: false, currentWebRtcCall: false, canSendDtmf: false }),
          {
            canResume: ['Audio'],
          },
        ),
        permissions: { ...none, moveToDeviceAllowed: true },
      },
      'canHangup localHold canUnhold',
    ],
    [
      'of a call that the other side holds',
      { leg: able(openLeg({ remoteHold: true, canSendDtmf: false })), permissions: none },
      'canHangup remoteHold canHold currentWebRtcCall',
    ],
    [
      'of a call with pictures',
      {
        leg: able(openLeg({ localMediaType: 'ScreenVideo', remoteMediaType: 'Video', canHold: false })),
        permissions: none,
      },
      'canHangup sendingVideo sharingScreen receivingVideo canDisableCamera canDisableScreenSharing currentWebRtcCall canSendDtmf',
    ],
    [
      'of a call at the desk phone',
      {
        permissions: { ...none, moveToDeviceAllowed: true, moveToDeviceWithVideoAllowed: true },
        call: record({ callRecordingAllowed: true, callRecording: true }),
      },
      'canMoveToDevice canMoveToDeviceWithVideo canHangup canForward recording canRecordStop',
    ],
    [
      'of a call at the desk phone whose microphone the server has closed',
      {
        call: record({ allowDisableSendAudio: true, allowDisableReceiveAudio: true, canReceiveAudio: true }),
      },
      'canHangup canForward muteLocal canUnmuteLocal canMuteRemote',
    ],
    [
      'of a call here that the server silences for another device',
      { leg: able(openLeg({ canMuteLocal: true })), call: record({ allowDisableSendAudio: true }) },
      'canHangup canForward canHold muteLocal canUnmuteLocal currentWebRtcCall canSendDtmf',
    ],
    ['of a call of others', { own: false, call: record({ allowHangup: false }) }, 'canForward'],
    [
      'of a call that is over',
      { status: 'Closed', permissions: none, call: record({ callJournalEditAllowed: true }) },
      'canEditCallJournal',
    ],
  ])('%s', (_name, fields, expected) => {
    expect(truthy(getCallActionInfo({ ...question, ...fields }) satisfies CallActionInfo)).toBe(expected);
  });
});

describe('what the server is told of the user', () => {
  it.each([
    [
      { type: 'Phone', sipPhone: deskPhone },
      { dialoutDeviceId: 151, autoAnswerDialout: true, autoAnswerCatch: true },
    ],
    [{ type: 'Phone' }, { dialoutDeviceId: 0, autoAnswerDialout: false }],
    [
      { type: 'Mobile', bridgeDevice: { id: 7 } },
      { dialoutDeviceId: 7, autoAnswerCatch: false },
    ],
    [
      { type: 'External', externalNumber: '0171' },
      { dialoutNumberActive: true, dialoutNumber: '0171', askForDialout: true },
    ],
    [{ type: 'WebRTC' }, { dialoutDeviceId: 101, autoAnswerDialout: true }],
    [{ type: 'WebRTC', webRtcSelectedPhone: { ...ownPhone, id: 102 } }, { dialoutDeviceId: 102 }],
  ])('for %j', (fields, expected) => {
    const settings = { ...webRtcSettings, ...fields } as typeof webRtcSettings;
    expect(getDialoutSettings(settings, undefined, [101])).toMatchObject(expected);
  });

  type Change = { back?: boolean; idle?: number; onBusy?: ForwardAction };
  it.each<[Change, number | undefined]>([
    [{}, undefined],
    [{ back: true }, 20_000],
    [{ back: true, idle: 5000 }, 5000],
    [{ back: false, idle: 5000 }, 0],
    [{ onBusy: 'WaitSilently', idle: 5000 }, 5000],
  ])('when a call is forwarded with %j', ({ idle, ...change }, expected) => {
    const stored = CallForwardSettings.of({ forwardBackOnIdleMsec: idle });
    expect(getCallForwardSettings(stored, change)?.forwardBackOnIdleMsec).toBe(expected);
  });
});

it.each<[string, Record<string, unknown>, string[]]>([
  ['by its seat in the conference', { conferenceEndPoint: { callId: 3, endPointId: 4 } }, ['3', '4']],
  ['by its end point', { openEndPointIds: ['e1'] }, ['17', 'e1']],
  ['by the one opposite', {}, ['17', '!e9']],
])('a party is known %s', (_name, { openEndPointIds, ...participant }, expected) => {
  const party = createParty({
    callId: '17',
    openEndPointIds: openEndPointIds as string[],
    pvxParticipant: CallParticipant.of(participant),
  });
  const { callId, endPointId } = getEndPointId(
    party,
    createParty({ callId: '17', openEndPointIds: ['e9'] }),
  )!;
  expect([callId, endPointId]).toEqual(expected);
});

it('only its owner or an administrator ends a conference', () => {
  const member = (role: 'Administrator' | 'Participant', me: boolean) =>
    createParty({
      me,
      pvxParticipant: CallParticipant.of({ conferenceId: 'c', conferenceEndPoint: { role } } as never),
    });
  const call = serverCall();
  const parties = [member('Participant', true), member('Participant', false)];
  const cases = [
    canEndConference(call, parties, true),
    canEndConference(call, parties, false),
    canEndConference(call, [member('Administrator', true), parties[1]], false),
    canEndConference(serverCall({ allowHangup: false }), [member('Administrator', true)], false),
  ];
  expect(cases).toEqual([true, false, true, false]);
});

describe('notifications tell of', () => {
  const { control, push } = setUpCalls();
  push(
    serverCall({ callId: 'rings' }),
    serverCall({ callId: 'waits', waiting: true }),
    serverCall({ callId: 'rings later', ringDelay: true }),
    serverCall({ callId: 'is taken by others' }, { personIds: [11, 14], activePersonIds: [14] }),
    serverCall({ callId: 'is none of ours' }, { personIds: [14] }),
  );

  it.each<[CallFilter, string]>([
    [{}, 'rings, is taken by others'],
    [{ onlyOwn: true }, 'rings'],
    [{ onlyOwn: true, waiting: true, ringingDelay: true }, 'rings, waits, rings later'],
  ])('with %j', (filter, expected) => {
    const calls = ownActiveCallsForNotification(control.ownGroupCalls.value!, me, filter);
    expect(calls.map(({ callId }) => callId).join(', ')).toBe(expected);
  });
});
