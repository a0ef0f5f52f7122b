import type { CallPlayer } from '#features/webrtc/contract/call-player';
import type { WebRtcCallInfo } from '#features/webrtc/contract/webrtc';
import { DataEventDispatcher } from '#foundation/contract/events';
import { getLogger } from '#foundation/contract/logging';
import type { CallBridge } from '../bridge/call-bridge';

const log = getLogger('MobileAppMediaService');

/** Calls on a phone are heard through the phone itself, which only needs to know whom, and when it rings there. */
export class MobileAppMediaService implements CallPlayer {
  readonly announcing = new DataEventDispatcher(false);
  private stream?: MediaStream;

  constructor(private readonly bridge: Pick<CallBridge, 'beforeOpenCall' | 'playDialTone'>) {}

  /** The phone takes the call among its own before anything is opened; without its answer the call goes on. */
  async beforeOpenCall(call: WebRtcCallInfo, video: boolean): Promise<void> {
    const { callScreenCallId, callId, outbound, remoteVideoOffer, startTime, localOpenTime, remote } = call;
    try {
      await this.bridge.beforeOpenCall({
        callId: callScreenCallId || callId,
        incoming: !outbound,
        video: video || remoteVideoOffer,
        startTime: startTime || Date.now(),
        openTime: localOpenTime ?? Date.now(),
        number: remote?.preferredNumber,
        displayName: remote?.preferredDisplayName,
      });
    } catch (error) {
      log.reason('The call screen of the phone', error)();
    }
  }

  playDialTone(play: boolean): void {
    if (play === this.announcing.value) return;
    this.bridge.playDialTone(play);
    this.announcing.trigger(play);
  }

  /** Where sound goes, and how loud it is, is for the phone to decide. */
  setOutput(): void {}

  playStream(stream: MediaStream | undefined, muted: boolean): void {
    this.playDialTone(false);
    if (this.stream !== stream) this.hear(false);
    this.stream = stream;
    this.hear(!muted);
  }

  /** Only a ringing far end sounds until something else happens, and for that the phone has a tone of its own. */
  playSound(_file: string, { loop }: { readonly loop: boolean }): void {
    this.playDialTone(loop);
  }

  stop(): void {
    this.playDialTone(false);
    this.hear(false);
    this.stream = undefined;
  }

  private hear(enabled: boolean): void {
    for (const track of this.stream?.getAudioTracks() ?? []) track.enabled = enabled;
  }
}
