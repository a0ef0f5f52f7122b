import { EqualityHelper } from '../../../foundation/contract/equality';
import type { AudioProcessing, MediaDevice, VideoFilter } from '../contract/media';

export interface AudioInputSettings extends AudioProcessing {
  readonly device?: MediaDevice;
}

export interface VideoInputSettings {
  readonly device?: MediaDevice;
  readonly filter?: VideoFilter;
}

/** A microphone, a camera or a screen that runs until it is stopped. */
export class Capture<Settings = unknown> {
  constructor(
    readonly settings: Settings,
    readonly stream: MediaStream,
    private readonly cleanUp?: () => void,
  ) {}

  /** False as well when the device was unplugged, or the user has ended the sharing. */
  get live(): boolean {
    return this.stream.getTracks().some((track) => track.readyState === 'live');
  }

  fits(settings: Settings): boolean {
    return this.live && EqualityHelper.equals(this.settings, settings);
  }

  onEnded(run: () => void): void {
    for (const track of this.stream.getTracks()) track.addEventListener('ended', run, { once: true });
  }

  stop(): void {
    for (const track of this.stream.getTracks()) track.stop();
    this.cleanUp?.();
  }
}

/** A wish and no condition, so that a call goes on with another device when this one was unplugged. */
const idOf = (device: MediaDevice | undefined) =>
  device?.deviceId ? { deviceId: { ideal: device.deviceId } } : {};

export function microphoneConstraints({ device, ...processing }: AudioInputSettings): MediaTrackConstraints {
  return { ...idOf(device), ...processing };
}

export function cameraConstraints({ device }: VideoInputSettings): MediaTrackConstraints {
  return { ...idOf(device), width: { ideal: 1280 }, height: { ideal: 720 }, frameRate: { ideal: 30 } };
}
