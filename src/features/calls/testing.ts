import { Subject } from 'rxjs';
import { vi } from 'vitest';
import { CallClientService } from '#api/clients/functions';
import type { ApiClientService } from '#api/contract/api-client';
import { ActiveCall, ActiveCallsListResponse, CallParticipant } from '#api/messages/active-calls';
import { CallActionHangupResponse } from '#api/messages/call-action-responses';
import type { CallSettingsResponse } from '#api/messages/call-actions';
import { CallParty } from '#api/messages/call-signals';
import { SipPhone } from '#api/messages/devices';
import { VoipSettingsInfoResponse } from '#api/messages/telephony-settings';
import { fullProcessing } from '#features/webrtc/contract/media';
import type {
  CallStatsSample,
  WebRtcCallControllerService,
  WebRtcCallInfo,
  WebRtcServerStatus,
} from '#features/webrtc/contract/webrtc';
import { systemClock } from '#foundation/clock';
import { DataEventDispatcher, EventDispatcher } from '#foundation/contract/events';
import type { CallSurroundings } from './actions/context';
import { createCallControl } from './call-control';
import type {
  AudioDevices,
  AvailableCallDeviceSettings,
  CallControlSettingsService,
  CallDeviceSettings,
} from './contract/call-control-settings';

export const me = { personId: 11, groupIds: new Set<number>() };
export const ownPhone = SipPhone.of({ id: 101, appDevice: true });
export const deskPhone = SipPhone.of({ id: 151 });

export const webRtcSettings: CallDeviceSettings = {
  type: 'WebRTC',
  webRtcEnabledSipPhones: [],
  activeRouteId: 1001,
  autoAnswerAllowed: false,
  audioOutputVolumePercent: 100,
  audioProcessing: fullProcessing,
  headsetButtonsDisabled: false,
  dnd: false,
  openActiveCallsForCalls: 'Auto',
  openActiveCallsForCallsOnSmall: 'Auto',
  openActiveCallsRinging: true,
  openActiveCallsRingingOnSmall: true,
};

const available: AvailableCallDeviceSettings = {
  deviceTypes: ['WebRTC', 'Phone'],
  sipPhones: [deskPhone],
  bridgeDevices: [],
  sipClients: [],
  externalNumber: false,
  activeRoutes: [],
  webRtcTypes: ['Audio', 'Video', 'Screen', 'ScreenVideo'],
  webRtcSipPhones: [ownPhone],
};

export const now = 1_000_000;

/** A call that rings here, unless told otherwise. */
export function leg(fields: Partial<WebRtcCallInfo> = {}): WebRtcCallInfo {
  return {
    webrtcCallId: 1,
    dialogId: 'd1',
    callId: '17_0',
    debugInfo: 'Call 1',
    local: CallParty.of({ personId: me.personId, preferredDisplayName: 'Anna', internal: true }),
    remote: CallParty.of({ personId: 12, preferredDisplayName: 'Bert', preferredNumber: 'sip:12@office' }),
    outbound: false,
    immediateAutoAnswer: false,
    currentWebRtcCall: false,
    startTime: now - 3000,
    terminated: false,
    sendingHangup: false,
    hasConnection: true,
    dataChannelOpen: false,
    remoteVideoOffer: false,
    localHold: false,
    remoteHold: false,
    canHold: false,
    localMute: false,
    canMuteLocal: false,
    canUnmuteLocal: false,
    remoteMute: false,
    canMuteRemote: false,
    canUnmuteRemote: false,
    canSendDtmf: false,
    canSendRtt: false,
    canSendVolumeOverride: false,
    canRequestRemoteControl: false,
    shownKeeping: [],
    silenced: false,
    canRequestAttention: false,
    requestingAttention: false,
    ...fields,
  };
}

export const openLeg = (fields: Partial<WebRtcCallInfo> = {}) =>
  leg({
    localOpenTime: now - 2000,
    remoteOpenTime: now - 2000,
    currentWebRtcCall: true,
    localMediaType: 'Audio',
    canHold: true,
    canSendDtmf: true,
    ...fields,
  });

/** Bert calls Anna, who is the user. */
export function serverCall(fields: Partial<ActiveCall> = {}, callee: Partial<CallParticipant> = {}) {
  const callId = fields.callId ?? '17_0';
  return ActiveCall.of({
    callId,
    status: 'Connecting',
    personalCallDirection: 'Target',
    startTime: now - 3000,
    allowHangup: true,
    participants: [
      CallParticipant.of({
        callId,
        caller: true,
        status: 'Open',
        personIds: [12],
        activePersonIds: [12],
        displayName: 'Bert',
        internalNumber: '12',
        openEndPointIds: ['e12'],
        routeId: 1012,
      }),
      CallParticipant.of({
        callId,
        status: 'Connecting',
        personIds: [me.personId],
        activePersonIds: [me.personId],
        activeDeviceIds: [deskPhone.id],
        deviceIds: [deskPhone.id],
        displayName: 'Anna',
        routeId: 1001,
        ...callee,
      }),
    ],
    ...fields,
  });
}

/** The service among stand-ins for the server and for the phone in this client. */
export function setUpCalls(settings: Partial<CallDeviceSettings> = {}, more: Partial<CallSurroundings> = {}) {
  const lists = { own: new Subject<ActiveCallsListResponse>(), all: new Subject<ActiveCallsListResponse>() };
  const client = new CallClientService({
    permanentSubscription: (source: () => unknown) => source(),
  } as unknown as ApiClientService);
  const act = vi.fn<CallClientService['act']>(async () => CallActionHangupResponse.of({ initiated: true }));
  Object.assign(client, {
    act,
    observeActiveCalls: ({ mine }: { mine: boolean }) => (mine ? lists.own : lists.all),
  });

  const legs = new DataEventDispatcher<readonly WebRtcCallInfo[]>([]);
  const controller = {
    calls: legs,
    onCallStats: new EventDispatcher<CallStatsSample>(),
    serverStatus: new DataEventDispatcher<WebRtcServerStatus>('Ready'),
    registeredDeviceIds: new DataEventDispatcher<readonly number[]>([ownPhone.id]),
    canAnswer: vi.fn(() => true),
    canResume: vi.fn((_id, type) => type !== 'Audio'),
    registerIncomingCalls: vi.fn(async () => true),
    unregisterIncomingCalls: vi.fn(async () => {}),
    registerAutoAnswerCallId: vi.fn(async () => {}),
    registerAutoRejectCallId: vi.fn(async () => {}),
    forgetAutoCallId: vi.fn(),
    makeCall: vi.fn(async () => {}),
    answerCall: vi.fn(async () => true),
    reject: vi.fn(async () => true),
    hangup: vi.fn(async () => true),
    hold: vi.fn(async () => true),
    resume: vi.fn(async () => true),
    sendDtmf: vi.fn(),
    showKeeping: vi.fn(),
  } satisfies Partial<WebRtcCallControllerService>;

  const device = new DataEventDispatcher<CallDeviceSettings>({ ...webRtcSettings, ...settings });
  const audioDevices = new DataEventDispatcher<AudioDevices>({ audioInputs: [], audioOutputs: [] });
  const microphoneChanged = new EventDispatcher();
  const surroundings = {
    clock: systemClock,
    login: { user: new DataEventDispatcher({ userPersonId: me.personId, userId: 1 }) },
    client,
    controller: controller as unknown as WebRtcCallControllerService,
    settings: {
      callDeviceSettings: device,
      availableCallDeviceSettings: new DataEventDispatcher(available),
      availableAudioDevices: audioDevices,
      webRtcInputDevicesEnumerated: new DataEventDispatcher(true),
      webRtcInputDevicesUpdated: microphoneChanged,
      updateSettings: vi.fn(async () => {}),
    } as unknown as CallControlSettingsService,
    voipSettings: new DataEventDispatcher(VoipSettingsInfoResponse.of({ activeRouteId: 1001 })),
    callSettings: new DataEventDispatcher<CallSettingsResponse>(),
    autoAnswer: () => ({}),
    ringing: {
      tones: {
        playRingTonePhone: vi.fn(),
        stopRingTonePhone: vi.fn(),
        playRingToneWebRtc: vi.fn(),
        stopRingToneWebRtc: vi.fn(),
        setCallOpen: vi.fn(),
      },
    },
    userMedia: { setLocalMute: vi.fn(), ensureMediaAccess: vi.fn(async () => {}) },
    rights: { hasRight: () => true },
    texts: { getTranslation: (key: string) => key },
    notifications: { publishError: vi.fn(), publishWarn: vi.fn(() => 'warning'), remove: vi.fn() },
    initAudio: async () => true,
    setDnd: async () => true,
    ...more,
  } as unknown as CallSurroundings;

  return {
    control: createCallControl(surroundings),
    surroundings,
    controller,
    legs,
    device,
    audioDevices,
    microphoneChanged,
    /** What was asked of the server. */
    act,
    lists,
    push: (...calls: ActiveCall[]) =>
      lists.own.next(ActiveCallsListResponse.of({ serverTime: Date.now(), full: calls })),
  };
}
