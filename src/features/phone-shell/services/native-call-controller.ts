import { hasScreen } from '#features/webrtc/contract/media';
import {
  type CallStatsSample,
  WebRtcCallControllerService,
  type WebRtcCallInfo,
} from '#features/webrtc/contract/webrtc';
import type { IEvent } from '#foundation/contract/events';
import {
  call,
  dataEvent,
  describeService,
  event,
  local,
  observable,
  oneWay,
} from '#foundation/contract/messaging';
import { flag, listOf, number, optional, record, text } from '../bridge/records';

interface KnownCall {
  readonly callId: string;
  readonly startMs: number;
  readonly endMs?: number;
}

type Word = number | string | boolean;

/** The shell's own telephony: calls go on there while the page sleeps. */
export abstract class NativeCallController extends WebRtcCallControllerService {
  abstract readonly lastKnownWebRtcCallsIpc: IEvent<readonly KnownCall[]>;
  /** For members that answer before the shell could. */
  abstract tellIpc(member: string, args: readonly Word[]): void;
}

const find = ({ calls }: NativeCallController, id: number): WebRtcCallInfo | undefined =>
  calls.value?.find(({ webrtcCallId, terminated }) => webrtcCallId === id && !terminated);

/** Whether something can be done shows in the call; doing it is up to the shell. */
const told = <A extends readonly Word[]>(
  member: string,
  allows: (info: WebRtcCallInfo, ...args: A) => boolean = () => true,
) =>
  local((client: NativeCallController) => (webrtcCallId: number, ...args: A): boolean => {
    const info = find(client, webrtcCallId);
    if (!info || !allows(info, ...args)) return false;
    client.tellIpc(member, [webrtcCallId, ...args]);
    return true;
  });

/** JSON has no maps. */
const toMap = <V>(stats: ReadonlyMap<string, V>): ReadonlyMap<string, V> => new Map(Object.entries(stats));

export const nativeCallControllerDescription = describeService(NativeCallController, 'webRtcCallController', {
  calls: dataEvent(),
  loginId: dataEvent({ result: text }),
  registeredDeviceIds: dataEvent({ result: listOf(number) }),
  webRtcSettings: dataEvent(),
  serverStatus: dataEvent(),
  onCallStats: event({
    result: (sample: CallStatsSample) => ({
      ...sample,
      inboundStats: toMap(sample.inboundStats),
      outboundStats: toMap(sample.outboundStats),
    }),
  }),
  lastKnownWebRtcCallsIpc: event({
    result: listOf(record<KnownCall>({ callId: text, startMs: number, endMs: optional(number) })),
  }),
  tellIpc: oneWay(),
  checkServerSettings: oneWay(),

  registerIncomingCalls: call({ result: flag }),
  unregisterIncomingCalls: call(),
  registerGuestDevice: oneWay(),

  makeCall: call(),
  canAnswer: local((client) => (id) => {
    const info = find(client, id);
    return !!info && !info.outbound && !info.localOpenTime;
  }),
  answerCall: call({ result: flag }),
  reject: call({ result: flag }),
  hangup: call({ result: flag }),
  hold: call({ result: flag }),
  canResume: local((client) => (id, type, forceScreenReselection) => {
    const info = find(client, id);
    if (!info?.localOpenTime || info.sendingHangup) return false;
    return info.localHold || info.localMediaType !== type || (!!forceScreenReselection && hasScreen(type));
  }),
  resume: call({ result: flag }),
  sendDtmf: oneWay(),

  registerAutoAnswerCallId: call(),
  registerAutoRejectCallId: call(),
  forgetAutoCallId: oneWay(),

  // The shell has no words for it.
  showKeeping: local(() => () => {}),
  setRemoteMute: told('setRemoteMute', (info, mute: boolean) =>
    mute ? info.canMuteRemote : info.canUnmuteRemote,
  ),
  observeParticipantStatus: observable(),
  requestAttention: told('requestAttention', (info, _raised: boolean) => info.canRequestAttention),
  sendEmotion: told('sendEmotion', (info, _emotion: number) => info.dataChannelOpen),
  sendVolumeOverride: told(
    'sendVolumeOverride',
    (info, _participant: number, _volume: number) => info.canSendVolumeOverride,
  ),
  observeRttMessages: observable(),
  sendRttMessage: told(
    'sendRttMessage',
    (info, _openedAt: number, _finished: boolean, _text: string) => info.canSendRtt,
  ),

  // Phones neither lend their pointer nor move that of others.
  remoteControlGrant: dataEvent(),
  grantRemoteControl: local(() => async () => false),
  revokeRemoteControl: local(() => () => false),
  borrowedPointer: dataEvent(),
  requestRemoteControl: local(() => () => false),
  sendPointer: local(() => () => false),

  getLocalAudioConstraints: call(),
  applyLocalAudioConstraints: call(),
  destroy: local(() => () => {}),
});
