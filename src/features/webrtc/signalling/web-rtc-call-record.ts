import type { CallParty, CallSignal } from '#api/messages/call-signals';
import type { Negotiation } from '../connection/negotiation';
import { heldBy, receivedType } from '../connection/remote-media';
import { canCarryVideo, offersVideo } from '../connection/sdp';
import {
  type ConnectionMediaState,
  hasScreen,
  type MediaStreamType,
  type WebRtcMediaState,
} from '../contract/media';
import type { CallCloseReason, Keeping, WebRtcCallInfo } from '../contract/webrtc';
import type { CallStatus } from '../status/call-status';
import type { UserMediaConsumer } from './user-media-consumer';

export interface CallParts {
  readonly media: UserMediaConsumer;
  readonly negotiation: Negotiation;
  readonly status: CallStatus;
}

/** One call of this client, from its first signal until it is forgotten. */
export class WebRtcCallRecord {
  dialogId = '';
  callId = '';
  endPointId = '';
  callScreenCallId?: string;
  local?: CallParty;
  remote?: CallParty;

  /** What the caller proposes, as long as nobody has answered. */
  invitation?: CallSignal;
  immediateAutoAnswer = false;
  ringsThere = false;
  /** The server has been asked for the call, and has not answered yet. */
  inviting = false;
  answering = false;
  sendingHangupOrReject = false;

  localOpen?: number;
  remoteOpen?: number;
  terminatedTime?: number;
  terminatedReason?: CallCloseReason;
  endedThere = false;

  /** The user wants to hear nothing. */
  remoteMute = false;
  /** Outlasts a hold. */
  lastMediaStreamType?: MediaStreamType;
  localMute = false;
  keeping: readonly Keeping[] = [];

  readonly media: UserMediaConsumer;
  readonly negotiation: Negotiation;
  readonly status: CallStatus;
  /** Whatever has to stop when the call ends. */
  readonly cleanUps: (() => void)[] = [];

  constructor(
    readonly webrtcCallId: number,
    readonly outbound: boolean,
    readonly startTime: number,
    parts: (call: WebRtcCallRecord) => CallParts,
  ) {
    ({ media: this.media, negotiation: this.negotiation, status: this.status } = parts(this));
  }

  get debugInfo(): string {
    return `Call ${this.webrtcCallId} (${this.callId || 'new'})`;
  }

  get terminated(): boolean {
    return this.terminatedTime !== undefined;
  }

  get open(): boolean {
    return !this.terminated && this.localOpen !== undefined && this.remoteOpen !== undefined;
  }

  /** Nobody is missed before both sides are there. */
  get heardSince(): number | undefined {
    const { openSince = 0 } = this.media;
    return this.open ? Math.max(openSince, this.localOpen!, this.remoteOpen!) : undefined;
  }

  get rings(): boolean {
    return !this.outbound && !this.terminated && this.localOpen === undefined;
  }

  /** Who has sent a message that names nobody; in a conference, everybody is named. */
  get otherParticipant(): number {
    return this.remoteMedia()?.conference ? 0 : 1;
  }

  canAnswer(type: MediaStreamType): boolean {
    if (!this.rings || this.sendingHangupOrReject) return false;
    return type === 'Audio' || canCarryVideo(this.invitation?.sdp);
  }

  remoteMedia(): WebRtcMediaState | undefined {
    return this.terminated ? undefined : this.negotiation.connection?.remoteMedia();
  }

  get localHold(): boolean {
    return this.open && this.negotiation.held;
  }

  /** In a conference, nobody but the server can tell everybody. */
  private shownKeeping(): readonly Keeping[] {
    const own = this.remoteMedia()?.conference ? [] : this.keeping;
    return (['recording', 'transcribing'] as const).filter(
      (how) => own.includes(how) || this.status.capabilities.has(how),
    );
  }

  remoteState(media = this.remoteMedia()): ConnectionMediaState {
    const { negotiation, remoteMute: mute } = this;
    const ringing = this.outbound && this.ringsThere && this.remoteOpen === undefined;
    if (negotiation.held) return { hold: true, mute, ringing: false, closeReason: 'Hold' };
    const type = media && receivedType(media);
    return { type, hold: heldBy(media?.audioTrack?.direction).remote, mute, ringing };
  }

  info(): WebRtcCallInfo {
    const { negotiation, media, status, open, localMute, remoteMute } = this;
    const { connection } = negotiation;
    const remote = this.remoteState();
    const { localHold } = this;
    const silenced = !!status.own.silenced;
    const sends = open && !!media.currentStreams && !localHold;
    const dataChannelOpen = !this.terminated && (connection?.dataChannelOpen ?? false);
    const canTell = (capability: string) => dataChannelOpen && status.capabilities.has(capability);
    return {
      webrtcCallId: this.webrtcCallId,
      dialogId: this.dialogId,
      callId: this.callId,
      callScreenCallId: this.callScreenCallId,
      debugInfo: this.debugInfo,

      local: this.local,
      remote: this.remote,
      outbound: this.outbound,
      immediateAutoAnswer: this.immediateAutoAnswer,
      currentWebRtcCall: !this.terminated && !!media.currentStreams,

      startTime: this.startTime,
      localOpenTime: this.localOpen,
      remoteOpenTime: this.remoteOpen,
      terminatedTime: this.terminatedTime,
      terminated: this.terminated,
      terminatedReason: this.terminatedReason,
      sendingHangup: this.sendingHangupOrReject,

      hasConnection: !this.terminated && !!connection,
      dataChannelOpen,
      localMediaType: media.currentStreams?.type ?? this.lastMediaStreamType,
      remoteMediaType: remote.type,
      remoteVideoOffer: offersVideo(this.invitation?.sdp),

      localHold,
      remoteHold: remote.hold && !localHold,
      canHold: open && !localHold,

      localMute,
      canMuteLocal: sends && !localMute,
      canUnmuteLocal: sends && localMute && !silenced,
      silenced,
      remoteMute,
      canMuteRemote: open && !remoteMute,
      canUnmuteRemote: open && remoteMute,

      shownKeeping: dataChannelOpen ? this.shownKeeping() : [],

      canSendDtmf: open && (connection?.canSendDtmf ?? false),
      canSendRtt: canTell('rtt'),
      canSendVolumeOverride: canTell('volume'),
      canRequestAttention: canTell('attention'),
      canRequestRemoteControl: canTell('remoteControl') && hasScreen(remote.type),
      requestingAttention: status.own.attention ?? false,
    };
  }
}
