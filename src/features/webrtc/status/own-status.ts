import type {
  ActiveCallParticipantStatus,
  MuteWarning,
  RtpConnectionQuality,
  RtpConnectionStatus,
} from '../contract/webrtc';

type Status = ActiveCallParticipantStatus;

/** The user's side of a call, as it is measured here. */
export interface OwnSide {
  /** From 0 to 1; absent without a microphone. */
  readonly level?: number;
  readonly mute: boolean;
  readonly lastMuteChange?: number;
  readonly audioSince?: number;
  readonly lastInputChange?: number;
  readonly sending: boolean;
  readonly connection: RtpConnectionStatus;
  readonly downlink: RtpConnectionQuality;
  readonly uplink: RtpConnectionQuality;
  /** Nobody can tell how loud the user is, so nobody warns of silence. */
  readonly unmeasured?: boolean;
}

const speaking = 0.22;
const audible = 0.005;

/** The part of the user's status that follows from the measurements. */
export function ownStatus(before: Partial<Status>, own: OwnSide, now: number): Partial<Status> {
  const audioOpenSince = openSince(before, own, now);
  const reopened = before.audioOpenSince !== undefined && audioOpenSince !== before.audioOpenSince;
  const switched = own.mute !== (before.localMute ?? false);
  const { level = 0 } = own;
  const remembered = own.level !== undefined && !reopened && before.volumeDetected;
  const status: Partial<Status> = {
    localAudioLevel: level,
    localMute: own.mute,
    lastMuteChange: own.lastMuteChange,
    sendingLocalAudio: own.sending,
    audioOpenSince,
    volumeDetected: remembered || level > audible || !!own.unmeasured,
    // Only who speaks after muting has forgotten about it.
    speakingDetected: (!reopened && !switched && before.speakingDetected) || level > speaking,
    rtpConnectionStatus: own.connection,
    rtpDownlinkQuality: own.downlink,
    rtpUplinkQuality: own.uplink,
  };
  return { ...status, ...computeMuteWarning(status, now) };
}

/** Another microphone begins anew, and so does a talk after a hold; another connection does not. */
function openSince(
  before: Partial<Status>,
  { audioSince, lastInputChange = 0, sending }: OwnSide,
  now: number,
) {
  const known = before.audioOpenSince;
  const goesOn = sending && before.sendingLocalAudio === false;
  const since = known !== undefined && goesOn ? now : (known ?? audioSince);
  return since === undefined ? undefined : Math.max(since, lastInputChange);
}

/** Says so when nothing is heard of the user, or when a muted user speaks. */
export function computeMuteWarning(
  status: Partial<Status>,
  now: number,
): { readonly muteWarning: MuteWarning; readonly muteWarningSince?: number } {
  const { lastMuteChange = 0, audioOpenSince = 0, localMute, volumeDetected, speakingDetected } = status;
  const since = Math.max(lastMuteChange, audioOpenSince);
  const elapsed = since ? now - since : 0;
  const warning: MuteWarning = localMute ? 'SpeakingWhileMute' : 'NoAudio';
  const deserved = localMute ? speakingDetected && elapsed > 2000 : !volumeDetected && elapsed > 1800;
  if (!status.sendingLocalAudio || !deserved) return { muteWarning: 'None', muteWarningSince: undefined };
  return { muteWarning: warning, muteWarningSince: since };
}
