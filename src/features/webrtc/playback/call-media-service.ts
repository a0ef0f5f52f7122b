import type { CallDeviceSettings } from '#features/calls/contract/call-control-settings';
import type { AudioNotificationSettings } from '#features/calls/contract/sound-settings';
import { DataEventDispatcher, type IDataEvent } from '#foundation/contract/events';
import { getLogger } from '#foundation/contract/logging';
import type { CallPlayer } from '../contract/call-player';
import {
  type AllCallMedia,
  type CallMedia,
  CallMediaService,
  type ConnectionMediaState,
  type RemoteCallMedia,
  type UserMediaStreams,
  type WebRtcMediaState,
} from '../contract/media';
import type { CallCloseReason } from '../contract/webrtc';
import { getAudioTrack } from '../media/track-records';
import type { LocalMediaRenderer } from '../media/user-media-service';
import { endSound, ringBackSound } from './end-sound';
import { Player } from './player';

const log = getLogger('CallMediaService');

export interface PlaybackSurroundings {
  readonly callDeviceSettings: IDataEvent<CallDeviceSettings>;
  readonly audioNotificationSettings: IDataEvent<Pick<AudioNotificationSettings, 'hangupFile'>>;
  readonly publishError: (titleKey: string, titleArgs: readonly string[]) => void;
  /** Where something else than the page plays calls. */
  readonly player?: CallPlayer;
}

const isHeard = ({ state }: RemoteCallMedia) => !!state.type || state.ringing;

export class CallMediaServiceImpl extends CallMediaService implements LocalMediaRenderer {
  readonly allCallMedia = new DataEventDispatcher<AllCallMedia>({ callMedia: new Map() });

  private readonly player: CallPlayer;
  private audioInUse = false;
  private local: { readonly streams?: UserMediaStreams; readonly webrtcCallId?: number } = {};

  constructor(private readonly surroundings: PlaybackSurroundings) {
    super();
    const refused = (label: string) => surroundings.publishError('error.media.outputDevice', [label]);
    this.player = surroundings.player ?? new Player(refused);
    this.player.announcing.on(() => this.publishLocalMedia());
    surroundings.callDeviceSettings.on(({ audioOutputDevice, audioOutputVolumePercent }) =>
      this.player.setOutput({ device: audioOutputDevice, volumePercent: audioOutputVolumePercent }),
    );
  }

  async remoteMediaChanged(
    webrtcCallId: number,
    debugInfo: string,
    state: ConnectionMediaState,
    media?: WebRtcMediaState,
  ): Promise<void> {
    const current = webrtcCallId === this.local.webrtcCallId;
    log.i(`${debugInfo} remote media of ${webrtcCallId}`, { current, ...state })();
    const remote = isHeard({ state }) ? { state, media } : { state: endedState(state.closeReason) };
    if (current) this.play(remote);
    this.change(webrtcCallId, (previous) => ({ local: previous?.local, remote }));
  }

  async remoteMediaStopped(
    webrtcCallId: number,
    debugInfo: string,
    closeReason?: CallCloseReason,
  ): Promise<void> {
    await this.remoteMediaChanged(webrtcCallId, debugInfo, endedState(closeReason));
  }

  async removeCalls(...webrtcCallIds: number[]): Promise<void> {
    const { callMedia, currentUserMediaConsumerId } = this.state;
    const rest = new Map([...callMedia].filter(([id]) => !webrtcCallIds.includes(id)));
    if (rest.size === callMedia.size) return;
    if (this.audioInUse && webrtcCallIds.includes(currentUserMediaConsumerId ?? 0)) this.stop();
    this.allCallMedia.triggerIfChanged({ currentUserMediaConsumerId, callMedia: rest });
  }

  setLocalMedia(streams: UserMediaStreams | undefined, webrtcCallId: number | undefined): void {
    const previous = this.local.webrtcCallId;
    this.local = { streams, webrtcCallId };
    this.publishLocalMedia();
    if (webrtcCallId === undefined || webrtcCallId === previous) return;
    // The far end may have been there before the own media were.
    const remote = this.state.callMedia.get(webrtcCallId)?.remote;
    if (remote && isHeard(remote)) this.play(remote);
  }

  private get state(): AllCallMedia {
    return this.allCallMedia.value ?? { callMedia: new Map() };
  }

  private play(remote: RemoteCallMedia): void {
    const { state, media } = remote;
    if (!isHeard(remote)) {
      this.playEnd(state.closeReason);
      return;
    }
    this.audioInUse = true;
    const track = getAudioTrack(media);
    if (state.ringing && !track) this.player.playSound(ringBackSound, { loop: true, muted: state.mute });
    else this.player.playStream(track?.stream, state.mute);
  }

  private playEnd(reason: CallCloseReason | undefined): void {
    const sound = endSound(reason, this.surroundings.audioNotificationSettings.value?.hangupFile);
    if (!this.audioInUse && !sound) return;
    this.stop();
    if (sound) this.player.playSound(sound, { loop: false });
  }

  private stop(): void {
    this.audioInUse = false;
    this.player.stop();
  }

  /** Only one call has the own media, so they leave the entry of the call that had them before. */
  private publishLocalMedia(): void {
    const { streams, webrtcCallId } = this.local;
    const { currentUserMediaConsumerId: previous, callMedia } = this.state;
    const changed = new Map(callMedia);
    const before = previous === undefined ? undefined : changed.get(previous);
    if (previous !== undefined && previous !== webrtcCallId && before?.local) {
      changed.set(previous, { remote: before.remote });
    }
    if (webrtcCallId !== undefined) {
      const playingAnnouncement = !!this.player.announcing.value;
      const state = { type: streams?.type, mute: !!streams?.mute, playingAnnouncement };
      const local = { state, stream: streams };
      changed.set(webrtcCallId, { local, remote: changed.get(webrtcCallId)?.remote });
    }
    this.allCallMedia.triggerIfChanged({ currentUserMediaConsumerId: webrtcCallId, callMedia: changed });
  }

  private change(webrtcCallId: number, update: (media: CallMedia | undefined) => CallMedia): void {
    const callMedia = new Map(this.state.callMedia);
    callMedia.set(webrtcCallId, update(callMedia.get(webrtcCallId)));
    this.allCallMedia.triggerIfChanged({ ...this.state, callMedia });
  }
}

const endedState = (closeReason?: CallCloseReason): ConnectionMediaState => ({
  hold: false,
  mute: false,
  ringing: false,
  closeReason,
});
