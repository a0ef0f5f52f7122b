import type { ActiveCall, CallStatus, Data } from '#api/contract/messages';
import { hasCamera, hasScreen } from '#features/webrtc/contract/media';
import type { CallActionInfo } from '../contract/call-model';
import type { AnswerPermissions, Leg } from './answer-permissions';

export interface ActionQuestion {
  readonly status: CallStatus;
  /** The user's own call, and not one that others of a group have. */
  readonly own: boolean;
  readonly permissions: AnswerPermissions;
  readonly leg?: Leg;
  /** On another of their clients. */
  readonly muted?: boolean;
  /** Absent for a call that only this client knows of so far. */
  readonly call?: Data<ActiveCall>;
}

/** What the buttons of a call can do now. */
export function getCallActionInfo(question: ActionQuestion): CallActionInfo {
  const { status, own, permissions, leg, call } = question;
  const info = leg?.info;
  const open = status === 'Open';
  const ringing = status === 'Connecting';
  const ownOpen = own && open;
  const held = open && !!info?.localHold;
  const incoming = info
    ? !info.outbound && !info.localOpenTime
    : ringing && call?.personalCallDirection === 'Target';
  const canHangup = status !== 'Closed' && (own && info ? true : !!call?.allowHangup);
  const answer = own && ringing && permissions.answerAllowed;
  const move = ownOpen && permissions.moveToDeviceAllowed && !held;
  const sound = soundByServer(ownOpen ? call : undefined);
  const mutedElsewhere = ownOpen && !!question.muted;
  const shown = info?.shownKeeping ?? [];
  const canRecord = ownOpen && !!call?.callRecordingAllowed;
  const canTranscribe = ownOpen && !!call?.callLiveTranscribingAllowed;
  const [sendingVideo, sharingScreen] = [hasCamera(info?.localMediaType), hasScreen(info?.localMediaType)];
  return {
    canAccept: answer,
    canAcceptWithVideo: answer && permissions.answerWithVideoAllowed,
    canMoveToDevice: move,
    canMoveToDeviceWithVideo: move && permissions.moveToDeviceWithVideoAllowed,

    canHangup,
    hangupIsReject: incoming,
    canReject: own && ringing && incoming && canHangup,
    canForward: status !== 'Closed' && !!call?.redirectAllowed,
    canForwardToAnsweringMachine: status !== 'Closed' && !!call?.redirectToAnsweringMachineAllowed,

    localHold: held,
    remoteHold: open && !!info?.remoteHold,
    canHold: ownOpen && !!info?.canHold,
    canUnhold: ownOpen && held && !!leg?.canResume.includes('Audio'),

    muteLocal: (open && !!(info?.localMute || info?.silenced)) || sound.cannotSpeak || mutedElsewhere,
    canMuteLocal:
      !sound.cannotSpeak && !mutedElsewhere && (info ? ownOpen && info.canMuteLocal : sound.speaks),
    // The device that speaks follows.
    canUnmuteLocal: (ownOpen && !!info?.canUnmuteLocal) || sound.cannotSpeak || mutedElsewhere,
    muteRemote: (open && !!info?.remoteMute) || sound.cannotHear,
    canMuteRemote: !sound.cannotHear && (info ? open && info.canMuteRemote : sound.hears),
    canUnmuteRemote: (ownOpen && !!info?.canUnmuteRemote) || sound.cannotHear,

    recording: open && (call ? call.callRecording : shown.includes('recording')),
    recordingShown: open && shown.includes('recording'),
    pcapRecording: open && !!call?.pcapRecording,
    canRecordStart: canRecord && !call?.callRecording,
    canRecordStop: canRecord && !!call?.callRecording,
    transcribing: open && (call ? call.callLiveTranscribing : shown.includes('transcribing')),
    transcribingShown: open && shown.includes('transcribing'),
    canTranscribeStart: canTranscribe && !call?.callLiveTranscribing,
    canTranscribeStop: canTranscribe && !!call?.callLiveTranscribing,

    sendingVideo,
    sharingScreen,
    receivingVideo: hasCamera(info?.remoteMediaType),
    receivingScreen: hasScreen(info?.remoteMediaType),
    // Only a call that is here can change what it sends; any other has to be moved first.
    canEnableCamera: own && !!info && !sendingVideo && permissions.moveToDeviceWithVideoAllowed,
    canDisableCamera: sendingVideo,
    canEnableScreenSharing: own && !sharingScreen && permissions.enableScreenAllowed,
    canDisableScreenSharing: sharingScreen,

    currentWebRtcCall: !!info?.currentWebRtcCall,
    dataChannelOpen: ownOpen && !!info?.dataChannelOpen,
    canRequestAttention: !!info?.canRequestAttention,
    requestingAttention: ownOpen && !!info?.requestingAttention,
    canSendVolumeOverride: !!info?.canSendVolumeOverride,
    canSendRtt: !!info?.canSendRtt,

    canSendDtmf: own && (open || !!(info?.localOpenTime && info.remoteOpenTime)) && !!info?.canSendDtmf,
    canEditCallJournal: !!call?.callJournalEditAllowed,
  };
}

/**
 * Of a call on another device, the sound goes past this client; only the server can stop it. The device that speaks has to
 * tell what the server keeps back, or its user would talk to nobody.
 */
function soundByServer(call: Data<ActiveCall> | undefined) {
  const { allowDisableSendAudio, canSendAudio, allowDisableReceiveAudio, canReceiveAudio } = call ?? {};
  return {
    speaks: !!allowDisableSendAudio && !!canSendAudio,
    cannotSpeak: !!allowDisableSendAudio && !canSendAudio,
    hears: !!allowDisableReceiveAudio && !!canReceiveAudio,
    cannotHear: !!allowDisableReceiveAudio && !canReceiveAudio,
  };
}
