import { Observable, type Subscriber } from 'rxjs';
import type { Clock } from '#foundation/clock';
import { EqualityHelper } from '#foundation/contract/equality';
import { DataEventDispatcher } from '#foundation/contract/events';
import { getLogger } from '#foundation/contract/logging';
import { PromiseHelper } from '#foundation/contract/promises';
import {
  type AudioProcessing,
  fullProcessing,
  getSinkId,
  hasCamera,
  hasScreen,
  type MediaDevice,
  type MediaDeviceService,
  type MediaStreamType,
  mediaStreamType,
  type OpenOptions,
  UserMediaService,
  type UserMediaStreams,
  type VideoFilter,
} from '../contract/media';
import type { MediaAccessCheck } from './access';
import type { AudioInputSettings, Capture, VideoInputSettings } from './capture';
import { type Camera, InputOpener, type Microphone } from './inputs';
import { MicrophoneProbe } from './probe';
import { mixAudioTracks, openDesktopStream, type Screen } from './screen';
import { fromLocalStreams } from './track-records';

const log = getLogger('UserMedia');

/** Whoever is told what the user sends now; the player of calls is. */
export interface LocalMediaRenderer {
  setLocalMedia(streams: UserMediaStreams | undefined, webrtcCallId: number | undefined): void;
}

export interface UserMediaSurroundings {
  readonly devices: MediaDeviceService;
  readonly renderer: LocalMediaRenderer;
  readonly access: MediaAccessCheck;
  readonly clock: Clock;
  readonly chooseDesktopMedia?: () => Promise<void>;
  /** Others can no longer hear the user, for this reason. */
  readonly onMicrophoneLost: (reason: unknown) => void;
}

interface OpenMedia {
  readonly type: MediaStreamType;
  readonly microphone?: Microphone;
  readonly camera?: Camera;
  readonly screen?: Screen;
  /** Microphone and sound of the screen in one track. */
  readonly mix?: Capture;
}

/** One connection of a call. While a connection replaces another, the call has two. */
interface LocalMediaStreamConsumer {
  readonly webrtcCallId: number;
  debugInfo: string;
  readonly subscriber: Subscriber<UserMediaStreams>;
  /** Absent until everything is open. */
  streams?: UserMediaStreams;
}

export class UserMediaServiceImpl extends UserMediaService {
  readonly lastAudioInputChange: DataEventDispatcher<number>;

  private lastId = 0;
  private readonly mutedCalls = new Set<number>();
  private audioSettings: AudioInputSettings = { deviceId: '', ...fullProcessing };
  private videoSettings: VideoInputSettings = { deviceId: '' };

  /** In the order in which they asked. */
  private consumers: readonly LocalMediaStreamConsumer[] = [];
  private media?: OpenMedia;

  private readonly audioVideoMediaLock = PromiseHelper.serialize();
  private readonly screenMediaLock = PromiseHelper.serialize();
  private readonly inputs: InputOpener;
  private readonly probe: MicrophoneProbe;

  constructor(private readonly surroundings: UserMediaSurroundings) {
    super();
    this.lastAudioInputChange = new DataEventDispatcher(surroundings.clock.now());
    this.inputs = new InputOpener(surroundings.devices);
    this.probe = new MicrophoneProbe(this.inputs, this.audioVideoMediaLock, surroundings.clock);
    surroundings.devices.devices.on(() => {
      // Somebody has plugged in the headset again, and expects to be heard.
      if (this.media && !this.media.microphone?.live) log.reason('A microphone came', this.reopen())();
    });
  }

  newUserMediaConsumerId(): number {
    return ++this.lastId;
  }

  openUserMedia(
    debugInfo: string,
    webrtcCallId: number,
    type: MediaStreamType,
    options: OpenOptions = {},
  ): Observable<UserMediaStreams> {
    return new Observable((subscriber) => {
      const consumer: LocalMediaStreamConsumer = { webrtcCallId, debugInfo, subscriber };
      this.consumers = [...this.consumers, consumer];
      this.open(consumer, type, options).catch((error) => subscriber.error(error));
      return () => this.leave(consumer);
    });
  }

  async changeUserMedia(
    debugInfo: string,
    webrtcCallId: number,
    type: MediaStreamType,
    options: OpenOptions = {},
  ): Promise<boolean> {
    const consumer = this.served;
    if (consumer?.webrtcCallId !== webrtcCallId) return false;
    consumer.debugInfo = debugInfo;
    await this.open(consumer, type, options);
    return !consumer.subscriber.closed;
  }

  async ensureMediaAccess(): Promise<unknown> {
    await this.surroundings.access.ensureAll();
    return this.probe.tryOpenCloseAudioInput(this.audioSettings, () => !!this.media);
  }

  async setAudioInput(device: MediaDevice | undefined, processing: AudioProcessing): Promise<void> {
    const settings = { deviceId: getSinkId(device), ...processing };
    if (!EqualityHelper.equals(settings, this.audioSettings)) {
      log.i('New audio input', settings)();
      this.audioSettings = settings;
      await this.reopen();
      this.lastAudioInputChange.trigger(this.surroundings.clock.now());
    }
    if (this.probe.wanted) await this.probe.tryOpenCloseAudioInput(this.audioSettings, () => !!this.media);
  }

  setVideoInput(device: MediaDevice | undefined): Promise<void> {
    return this.setVideoSettings({ ...this.videoSettings, deviceId: getSinkId(device) });
  }

  setVideoInputFilter(filter: VideoFilter | undefined): Promise<void> {
    return this.setVideoSettings({ ...this.videoSettings, filter });
  }

  setLocalMute(webrtcCallId: number, mute: boolean): void {
    if (mute) this.mutedCalls.add(webrtcCallId);
    else this.mutedCalls.delete(webrtcCallId);
    // Also the connection that is being replaced still sends.
    for (const consumer of this.consumers) {
      if (consumer.webrtcCallId === webrtcCallId && consumer.streams) {
        this.hand({ ...consumer.streams, mute }, consumer);
      }
    }
  }

  getAudioLevel(webrtcCallId: number): number | undefined {
    if (this.served?.webrtcCallId !== webrtcCallId) return undefined;
    const { microphone } = this.media ?? {};
    // One that is blocked or in use elsewhere stays open, and brings nothing.
    const level = microphone?.sounds ? microphone.level?.getAudioLevel() : undefined;
    return level === undefined ? undefined : Math.max(0, Math.min(1, level));
  }

  /** The connection that has the media now. */
  private get served(): LocalMediaStreamConsumer | undefined {
    return this.consumers.findLast(({ streams }) => streams);
  }

  private async open(
    consumer: LocalMediaStreamConsumer,
    type: MediaStreamType,
    options: OpenOptions,
  ): Promise<void> {
    log.i(`${consumer.debugInfo} opens ${type}`, options)();
    if (!options.withoutMicrophone) {
      await this.surroundings.access.requestMediaAccess(type, consumer.debugInfo);
    }
    if (!hasScreen(type)) return this.openInputs(consumer, type, options);
    await this.screenMediaLock.invoke(async () => {
      if (consumer.subscriber.closed) return;
      const screen = await openDesktopStream(
        this.media?.screen,
        options,
        this.surroundings.chooseDesktopMedia,
      );
      const stopIfUnused = () => {
        if (this.media?.screen !== screen) screen.stop();
      };
      // The call may end while the microphone is still in question.
      consumer.subscriber.add(stopIfUnused);
      await this.openInputs(consumer, type, options, screen).finally(stopIfUnused);
    });
  }

  /** Opens what is missing and takes over what runs already, so that nobody hears a change of the picture. */
  private openInputs(
    consumer: LocalMediaStreamConsumer,
    type: MediaStreamType,
    { withoutMicrophone }: OpenOptions = {},
    screen?: Screen,
  ): Promise<void> {
    return this.audioVideoMediaLock.invoke(async () => {
      if (consumer.subscriber.closed) return;
      const running = this.media;
      const audio = running?.microphone?.fits(this.audioSettings) ? running.microphone : undefined;
      const video = running?.camera?.fits(this.videoSettings) ? running.camera : undefined;
      const opened = await this.inputs.getAudioVideoUserMedia(
        audio || withoutMicrophone ? undefined : this.audioSettings,
        video || !hasCamera(type) ? undefined : this.videoSettings,
      );
      // The call may have ended while the user was being asked.
      if (consumer.subscriber.closed) {
        opened.microphone?.stop();
        opened.camera?.stop();
        return;
      }
      const parts = {
        type,
        microphone: audio ?? opened.microphone,
        camera: hasCamera(type) ? (video ?? opened.camera) : undefined,
        screen: hasScreen(type) ? screen : undefined,
      };
      this.use(parts, consumer);
    });
  }

  private use(parts: OpenMedia, consumer: LocalMediaStreamConsumer): void {
    const media = { ...parts, mix: this.mixFor(parts) };
    const running = capturesOf(this.media);
    for (const capture of capturesOf(media)) {
      if (!running.includes(capture))
        capture.onEnded(
          () => void this.lose(capture).catch((error) => log.reason('Going on without it', error)()),
        );
    }
    this.replaceMedia(media);

    const { type, microphone, camera, screen, mix } = media;
    const { webrtcCallId } = consumer;
    const audio = mix?.stream ?? microphone?.stream ?? (screen?.settings.audio ? screen.stream : undefined);
    const screenShareAudio = !!audio && audio !== microphone?.stream;
    const streams = fromLocalStreams(
      { type, mute: this.mutedCalls.has(webrtcCallId), screenShareAudio },
      { audio, video: camera?.stream, screen: screen?.stream },
    );
    const earlier = this.consumers.slice(0, this.consumers.indexOf(consumer));
    this.hand(streams, consumer);
    // Whoever asked earlier for another call has lost the media to this one.
    for (const other of earlier) if (other.webrtcCallId !== webrtcCallId) other.subscriber.complete();
  }

  private mixFor({ microphone, screen }: OpenMedia): Capture | undefined {
    const { media } = this;
    if (!microphone || !screen?.settings.audio || !screen.stream.getAudioTracks().length) return undefined;
    const same = media?.microphone === microphone && media.screen === screen;
    return (same ? media.mix : undefined) ?? mixAudioTracks(microphone.stream, screen.stream);
  }

  private hand(streams: UserMediaStreams, consumer: LocalMediaStreamConsumer): void {
    const { streams: before } = consumer;
    consumer.streams = streams;
    if (!before || !EqualityHelper.equals(streams, before)) consumer.subscriber.next(streams);
    if (consumer === this.served) this.surroundings.renderer.setLocalMedia(streams, consumer.webrtcCallId);
  }

  /** Stops what is no longer used at once, so that the signs of a running capture go out. */
  private replaceMedia(media: OpenMedia | undefined): void {
    const kept = capturesOf(media);
    for (const capture of capturesOf(this.media)) if (!kept.includes(capture)) capture.stop();
    this.media = media;
  }

  /** Compares the object: during a change of connections, two consumers have the same call. */
  private leave(consumer: LocalMediaStreamConsumer): void {
    const wasServed = consumer === this.served;
    this.consumers = this.consumers.filter((other) => other !== consumer);
    if (!this.consumers.length) this.replaceMedia(undefined);
    if (!wasServed) return;
    const { served } = this;
    // The connection that was to be replaced goes on, with what it had.
    if (served?.streams) log.reason('Going back', this.reopen(served.streams.type))();
    else this.surroundings.renderer.setLocalMedia(undefined, undefined);
  }

  private async setVideoSettings(settings: VideoInputSettings): Promise<void> {
    if (EqualityHelper.equals(settings, this.videoSettings)) return;
    log.i('New video input', settings)();
    this.videoSettings = settings;
    await this.reopen();
  }

  /** Once whatever is being opened is open. */
  private async reopen(type?: MediaStreamType, options?: OpenOptions): Promise<void> {
    await this.audioVideoMediaLock.invoke(async () => {});
    const { served, media } = this;
    if (served && media) await this.openInputs(served, type ?? media.type, options, media.screen);
  }

  /** A device was unplugged or blocked, or the user has ended the sharing from outside. */
  private async lose(capture: Capture): Promise<void> {
    const { media } = this;
    if (!media || !capturesOf(media).includes(capture)) return;
    log.w('A capture has ended by itself')();
    // Without a microphone nobody can talk, so another one takes over; cameras are only switched on by people.
    const type = mediaStreamType(
      hasCamera(media.type) && media.camera !== capture,
      hasScreen(media.type) && media.screen !== capture,
    );
    let reason: unknown = { titleKey: 'error.media.accessMic.notFound' };
    try {
      await this.reopen(type);
    } catch (error) {
      reason = error;
      await this.reopen(type, { withoutMicrophone: true });
    }
    if (media.microphone && this.media && !this.media.microphone) this.surroundings.onMicrophoneLost(reason);
  }
}

function capturesOf(media: OpenMedia | undefined): readonly Capture[] {
  const { microphone, camera, screen, mix } = media ?? {};
  return [microphone, camera, screen, mix].filter((capture) => capture !== undefined);
}
