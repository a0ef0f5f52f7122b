import { decode, encode } from '#api/channel/codec';
import type { DataChannelMessage } from '#api/channel/messages';
import type { CallSignal } from '#api/messages/call-signals';
import type { Clock } from '#foundation/clock';
import { EqualityHelper } from '#foundation/contract/equality';
import { DataEventDispatcher } from '#foundation/contract/events';
import { getLogger } from '#foundation/contract/logging';
import { PromiseHelper } from '#foundation/contract/promises';
import { Negotiation } from '../connection/negotiation';
import type { ConnectionConfiguration, WebRtcConnection } from '../connection/web-rtc-connection';
import type { CallMediaService, UserMediaService, UserMediaStreams } from '../contract/media';
import type { CallCloseReason, Keeping, WebRtcCallInfo } from '../contract/webrtc';
import { CallStatus, ownCapabilities } from '../status/call-status';
import type { ServerLine } from './server-line';
import { UserMediaConsumer } from './user-media-consumer';
import { WebRtcCallRecord } from './web-rtc-call-record';

export interface CallsOptions {
  readonly clock: Clock;
  readonly userMedia: UserMediaService;
  readonly callMedia: CallMediaService;
  readonly configuration: ConnectionConfiguration;
  readonly line: ServerLine;
  onBegin(): void;
  onEnd(call: WebRtcCallRecord): void;
  /** What the far end has told beside the sound; `sender` is its number. */
  onMessage(call: WebRtcCallRecord, message: DataChannelMessage, sender: number): void;
  onOwnMedia(call: WebRtcCallRecord): void;
  /** Whether somebody else could handle this computer's pointer. */
  lendsPointer(): boolean;
}

/** Screens show for a while how a call ended. */
const afterlife = 60_000;

const log = getLogger('WebRtcCalls');

/** The calls of this client, each with its media, and what is published of them. */
export class Calls {
  readonly list = new DataEventDispatcher<readonly WebRtcCallInfo[]>([]);
  private readonly calls = new Map<number, WebRtcCallRecord>();
  private readonly played = new Map<number, unknown>();

  constructor(private readonly options: CallsOptions) {}

  get(webrtcCallId: number): WebRtcCallRecord | undefined {
    return this.calls.get(webrtcCallId);
  }

  all(): WebRtcCallRecord[] {
    return [...this.calls.values()];
  }

  ofDialog(dialogId: string): WebRtcCallRecord | undefined {
    return this.all().find((call) => call.dialogId === dialogId);
  }

  create(outbound: boolean): WebRtcCallRecord {
    const { clock, userMedia } = this.options;
    const id = userMedia.newUserMediaConsumerId();
    const call = new WebRtcCallRecord(id, outbound, clock.now(), (record) => this.partsOf(record));
    this.calls.set(id, call);
    this.options.onBegin();
    return call;
  }

  /** Both sides know the call by this dialog. */
  setDialog(call: WebRtcCallRecord, signal: CallSignal): void {
    call.dialogId = signal.dialogId ?? '';
    call.negotiation.begin();
  }

  removeCall(call: WebRtcCallRecord, reason: CallCloseReason): void {
    if (call.terminated) return;
    const { clock, callMedia } = this.options;
    call.terminatedTime = clock.now();
    call.terminatedReason = reason;
    call.negotiation.close();
    // Before the own media go, as only the call that has them is heard to end.
    PromiseHelper.fireAndForget(callMedia.remoteMediaStopped(call.webrtcCallId, call.debugInfo, reason));
    call.media.close();
    call.status.end();
    for (const cleanUp of call.cleanUps) cleanUp();
    this.options.onEnd(call);
    clock.after(afterlife, () => this.forget(call));
    this.publish();
  }

  tell(call: WebRtcCallRecord, message: DataChannelMessage): boolean {
    const sent = !call.terminated && call.negotiation.sendMessage(encode(message));
    if (sent) {
      call.status.take(message, 0, this.options.clock.now());
      this.publish();
    }
    return sent;
  }

  publish(): void {
    this.list.triggerIfChanged(this.all().map((call) => call.info()));
  }

  private forget(call: WebRtcCallRecord): void {
    this.calls.delete(call.webrtcCallId);
    this.played.delete(call.webrtcCallId);
    PromiseHelper.fireAndForget(this.options.callMedia.removeCalls(call.webrtcCallId));
    this.publish();
  }

  private partsOf(call: WebRtcCallRecord) {
    const { clock, userMedia, configuration, line } = this.options;
    const { webrtcCallId } = call;
    const media = new UserMediaConsumer({
      service: userMedia,
      webrtcCallId,
      clock,
      onChange: (streams) => this.takeOwnMedia(call, streams),
      onLost: () => call.negotiation.hold(),
    });
    const negotiation = new Negotiation({
      clock,
      configuration,
      ownMedia: () => media.currentStreams,
      signal: (type, description, isWanted) => line.sendSignal(call, type, description, isWanted),
      trickle: (trickleEvent) => {
        line.send(call, { trickleEvent }).catch((error) => log.d('Candidates were not taken', error)());
      },
      onMessage: (bytes) => this.hear(call, bytes),
      onChannelOpen: (connection) => this.introduce(call, connection),
      onChange: () => this.showMedia(call),
    });
    return { media, negotiation, status: new CallStatus() };
  }

  private takeOwnMedia(call: WebRtcCallRecord, streams: UserMediaStreams): void {
    call.lastMediaStreamType = streams.type;
    const switched = call.localMute !== streams.mute;
    call.localMute = streams.mute;
    call.negotiation.updateOwnMedia(streams);
    this.options.onOwnMedia(call);
    if (switched) this.tell(call, { type: streams.mute ? 'Muted' : 'Unmute', participant: 0 });
    this.publish();
  }

  /** The far end, which may have no list of calls, learns in the same way what the server does with the talk. */
  showKeeping(call: WebRtcCallRecord, keeping: readonly Keeping[]): void {
    if (EqualityHelper.equals(keeping, call.keeping)) return;
    call.keeping = keeping;
    call.negotiation.sendMessage(encode(this.capabilitiesOf(call)));
    this.publish();
  }

  private capabilitiesOf({ keeping }: WebRtcCallRecord, requestCapabilityReply = false): DataChannelMessage {
    const capabilities = [...ownCapabilities(this.options.lendsPointer()), ...keeping];
    return { type: 'Capabilities', sender: 0, requestCapabilityReply, capabilities };
  }

  /** What the far end has to know of a participant who has just come. */
  private introduce(call: WebRtcCallRecord, connection: WebRtcConnection): void {
    // Whoever is there now says so anew.
    if (call.status.own.silenced) call.status.updateParticipantStatus(0, { silenced: false });
    const raised = call.status.own.attention;
    const attention = { type: raised ? 'RaiseHand' : 'LowerHand', participant: 0 } as const;
    const mute = { type: call.localMute ? 'Muted' : 'Unmute', participant: 0 } as const;
    const updates = [raised && attention, call.localMute && mute].filter((message) => !!message);
    // In a conference, the user may speak over another call.
    const own = call.localHold
      ? []
      : [attention, mute, { type: 'ResetStatus', sourceId: 0, updates } as const];
    for (const message of [...own, this.capabilitiesOf(call, true)]) connection.sendMessage(encode(message));
  }

  private hear(call: WebRtcCallRecord, bytes: Uint8Array): void {
    const message = decode(bytes);
    if (!message) return;
    call.status.take(message, call.otherParticipant, this.options.clock.now());
    this.options.onMessage(call, message, call.otherParticipant);
    if (message.type === 'Capabilities' && message.requestCapabilityReply)
      call.negotiation.sendMessage(encode(this.capabilitiesOf(call)));
    this.publish();
  }

  /** Lets the far end be heard and seen as it is now. */
  showMedia(call: WebRtcCallRecord): void {
    if (call.terminated) return;
    const media = call.remoteMedia();
    const state = call.remoteState(media);
    const shown = { state, media };
    if (!EqualityHelper.equals(shown, this.played.get(call.webrtcCallId))) {
      this.played.set(call.webrtcCallId, shown);
      this.options.callMedia
        .remoteMediaChanged(call.webrtcCallId, call.debugInfo, state, state.type ? media : undefined)
        .catch((error) => log.d('The far end could not be played', error)());
    }
    this.publish();
  }
}
