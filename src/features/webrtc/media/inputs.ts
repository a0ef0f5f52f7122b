import { streamsOfPhone } from '#features/phone-shell/contract/streams';
import { EqualityHelper } from '#foundation/contract/equality';
import { getLogger } from '#foundation/contract/logging';
import type { MediaDeviceService } from '../contract/media';
import { AudioLevelMonitor } from './audio-level-monitor';
import {
  type AudioInputSettings,
  Capture,
  cameraConstraints,
  microphoneConstraints,
  type VideoInputSettings,
} from './capture';
import { platformDevices } from './media-devices';
import { captureError } from './media-errors';

const log = getLogger('UserMedia');

export class Microphone extends Capture<AudioInputSettings> {
  /** Absent where the phone keeps the sound to itself. */
  readonly level?: AudioLevelMonitor;

  constructor(settings: AudioInputSettings, stream: MediaStream) {
    const level = streamsOfPhone ? undefined : new AudioLevelMonitor(stream);
    super(settings, stream, () => level?.destroy());
    this.level = level;
  }

  get sounds(): boolean {
    return this.stream.getTracks().some(({ readyState, muted }) => readyState === 'live' && !muted);
  }
}

export type Camera = Capture<VideoInputSettings>;

export interface Inputs {
  readonly microphone?: Microphone;
  readonly camera?: Camera;
}

/** Opens microphone and camera, both with one question to the user. */
export class InputOpener {
  constructor(private readonly devices: MediaDeviceService) {}

  /** Only what is asked for is opened; without a microphone one can still listen. */
  async getAudioVideoUserMedia(
    audio: AudioInputSettings | undefined,
    video: VideoInputSettings | undefined,
  ): Promise<Inputs> {
    const constraints = {
      audio: !!audio && this.hasMicrophone() && microphoneConstraints(audio),
      video: !!video && cameraConstraints(video),
    };
    if (!constraints.audio && !constraints.video) return {};
    log.i('Opening', constraints)();
    const stream = await capture(constraints, replacements(constraints));
    void this.devices.reenumerateAfterOpen();
    const of = (tracks: MediaStreamTrack[]) => (tracks.length ? new MediaStream(tracks) : undefined);
    const sound = of(stream.getAudioTracks());
    const picture = of(stream.getVideoTracks());
    const microphone = audio && sound && new Microphone(audio, sound);
    try {
      return { microphone, camera: video && picture && (await openCamera(video, picture)) };
    } catch (error) {
      microphone?.stop();
      throw error;
    }
  }

  private hasMicrophone(): boolean {
    const { enumerated, audioInputs } = this.devices.devices.value ?? {};
    return !enumerated || !!audioInputs?.length;
  }
}

/** Somebody who hides the room behind him is never shown without the filter. */
export async function openCamera(settings: VideoInputSettings, picture: MediaStream): Promise<Camera> {
  const camera = new Capture(settings, picture);
  if (!settings.filter || streamsOfPhone) return camera;
  try {
    const { filterStream } = await import('../effects/filter-stream');
    const { stream, stop } = await filterStream(picture, settings.filter);
    return new Capture(settings, stream, () => {
      stop();
      camera.stop();
    });
  } catch (error) {
    camera.stop();
    throw captureError('accessCamera', error);
  }
}

/** In place of what is gone; first of one kind only, so that the other device stays the chosen one. */
function replacements({ audio, video }: MediaStreamConstraints): readonly MediaStreamConstraints[] {
  const others = [
    { audio, video: ofAnyDevice(video) },
    { audio: ofAnyDevice(audio), video },
    { audio: ofAnyDevice(audio), video: ofAnyDevice(video) },
  ];
  return others.filter((other) => !EqualityHelper.equals(other, { audio, video }));
}

function ofAnyDevice(constraints: MediaStreamConstraints['audio']): typeof constraints {
  if (typeof constraints !== 'object') return constraints;
  const { deviceId: _chosen, ...others } = constraints;
  return others;
}

/** The shells of phones that can't choose a device say so in their own way. */
const isGone = (error: unknown) =>
  !(error instanceof DOMException) || ['OverconstrainedError', 'NotFoundError'].includes(error.name);

/** What is asked for, or the first of the others that there is when a device is gone. */
export async function capture(
  constraints: MediaStreamConstraints,
  [next, ...others]: readonly MediaStreamConstraints[] = [],
): Promise<MediaStream> {
  const platform = platformDevices();
  if (!platform?.getUserMedia) {
    log.w('This page cannot capture anything; it may have to be loaded over https')();
    throw { msg: 'error.media.notSupported', error: 'error.media.notSupported.instruction' };
  }
  try {
    return await platform.getUserMedia(constraints);
  } catch (error) {
    if (next && isGone(error)) return capture(next, others);
    throw captureError(constraints.video ? 'accessCamera' : 'accessMic', error);
  }
}
