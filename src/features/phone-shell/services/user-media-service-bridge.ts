import { from, map, Observable, type Subscriber, switchMap } from 'rxjs';
import type {
  AudioProcessing,
  MediaDevice,
  MediaDeviceService,
  MediaStreamType,
  MediaTrackInfo,
  ScreenOptions,
  UserMediaStreams,
} from '#features/webrtc/contract/media';
import { UserMediaService } from '#features/webrtc/contract/media';
import { DataEventDispatcher, type IEvent } from '#foundation/contract/events';
import { getLogger } from '#foundation/contract/logging';
import { call, describeService, event, observable } from '#foundation/contract/messaging';
import { flag, number, record } from '../bridge/records';
import type { StreamRecord, TrackRecord } from '../bridge/web-rtc-bridge';

const log = getLogger('UserMediaServiceBridge');

export interface IpcMediaTrackInfo extends Omit<MediaTrackInfo, 'track' | 'stream' | 'transceiver'> {
  readonly track?: TrackRecord;
  readonly stream?: StreamRecord;
  readonly transceiver?: { readonly id: string };
}

export interface IpcUserMediaStreams {
  readonly type: MediaStreamType;
  readonly mute: boolean;
  readonly screenShareAudio: boolean;
  readonly audio: IpcMediaTrackInfo;
  readonly video?: IpcMediaTrackInfo;
  readonly screen?: IpcMediaTrackInfo;
}

interface Changed {
  readonly audio: boolean;
  readonly video: boolean;
}

/** Microphone and camera, where the shell opens them. */
export abstract class UserMediaBridge {
  abstract openUserMediaIpc(
    debugInfo: string,
    webrtcCallId: number,
    type: MediaStreamType,
    options?: ScreenOptions,
  ): Observable<IpcUserMediaStreams>;
  abstract changeUserMediaIpc(
    debugInfo: string,
    webrtcCallId: number,
    type: MediaStreamType,
    options?: ScreenOptions,
  ): Promise<boolean>;
  abstract setAudioInputIpc(
    deviceId: string | undefined,
    autoGainControl: boolean,
    echoCancellation: boolean,
    noiseSuppression: boolean,
  ): Promise<void>;
  abstract setVideoInputIpc(deviceId: string | undefined): Promise<void>;
  /** Calls that the shell began by itself have numbers too. */
  abstract fetchIdCounterStart(): Promise<number>;
  abstract readonly onShouldReenumerate: IEvent<Changed>;
}

export const userMediaBridgeDescription = describeService(UserMediaBridge, 'userMediaBridge', {
  openUserMediaIpc: observable(),
  changeUserMediaIpc: call({ result: flag }),
  setAudioInputIpc: call(),
  setVideoInputIpc: call(),
  fetchIdCounterStart: call({ result: number }),
  onShouldReenumerate: event({ result: record<Changed>({ audio: flag, video: flag }) }),
});

interface Consumer {
  readonly webrtcCallId: number;
  readonly subscriber: Subscriber<UserMediaStreams>;
  streams?: UserMediaStreams;
}

/** The user's microphone and camera, which the phone itself opens for calls. */
export class UserMediaServiceBridge extends UserMediaService {
  readonly lastAudioInputChange = new DataEventDispatcher<number>();
  private nextId = Date.now();
  private readonly muted = new Set<number>();
  private readonly consumers = new Set<Consumer>();
  private readonly stop;

  constructor(
    private readonly bridge: UserMediaBridge,
    devices: Pick<MediaDeviceService, 'reenumerateAfterOpen'>,
  ) {
    super();
    this.stop = bridge.onShouldReenumerate.on(() => {
      devices.reenumerateAfterOpen().catch((error) => log.reason('Look for devices again', error)());
    });
    bridge.fetchIdCounterStart().then(
      (start) => {
        this.nextId = start;
      },
      (error) => log.reason('Error fetching id counter start', error)(),
    );
  }

  newUserMediaConsumerId(): number {
    return this.nextId++;
  }

  openUserMedia(
    debugInfo: string,
    webrtcCallId: number,
    type: MediaStreamType,
    options?: ScreenOptions,
  ): Observable<UserMediaStreams> {
    return new Observable((subscriber) => {
      const consumer: Consumer = { webrtcCallId, subscriber };
      this.consumers.add(consumer);
      // Only phones need it, and they have loaded it before.
      const streams = from(import('../webrtc/live-media')).pipe(
        switchMap(({ toUserMediaStreams }) =>
          this.bridge.openUserMediaIpc(debugInfo, webrtcCallId, type, options).pipe(map(toUserMediaStreams)),
        ),
      );
      subscriber.add(() => this.consumers.delete(consumer));
      subscriber.add(
        streams.subscribe({
          next: (opened) => this.hand(consumer, opened),
          error: (error) => subscriber.error(error),
          complete: () => subscriber.complete(),
        }),
      );
    });
  }

  changeUserMedia(
    debugInfo: string,
    webrtcCallId: number,
    type: MediaStreamType,
    options?: ScreenOptions,
  ): Promise<boolean> {
    return this.bridge.changeUserMediaIpc(debugInfo, webrtcCallId, type, options);
  }

  /** The phone asks for permission when it opens them. */
  async ensureMediaAccess(): Promise<void> {}

  setAudioInput(device: MediaDevice | undefined, processing: AudioProcessing): Promise<void> {
    const { autoGainControl, echoCancellation, noiseSuppression } = processing;
    return this.bridge.setAudioInputIpc(
      device?.deviceId,
      autoGainControl,
      echoCancellation,
      noiseSuppression,
    );
  }

  setVideoInput(device: MediaDevice | undefined): Promise<void> {
    return this.bridge.setVideoInputIpc(device?.deviceId);
  }

  async setVideoInputFilter(): Promise<void> {
    log.d('The phone shows its picture as it is')();
  }

  setLocalMute(webrtcCallId: number, mute: boolean): void {
    if (mute) this.muted.add(webrtcCallId);
    else this.muted.delete(webrtcCallId);
    for (const consumer of this.consumers) {
      if (consumer.webrtcCallId === webrtcCallId && consumer.streams) this.hand(consumer, consumer.streams);
    }
  }

  /** The phone does not tell. */
  getAudioLevel(): number {
    return 1;
  }

  destroy(): void {
    this.stop();
  }

  private hand(consumer: Consumer, streams: UserMediaStreams): void {
    consumer.streams = { ...streams, mute: this.muted.has(consumer.webrtcCallId) };
    consumer.subscriber.next(consumer.streams);
  }
}
