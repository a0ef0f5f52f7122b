import { EqualityHelper } from '#foundation/contract/equality';
import type { AudioProcessing, VideoFilter } from '../contract/media';

// A device is known by its id alone: its name can appear later, and is no reason to open it anew.

export interface AudioInputSettings extends AudioProcessing {
  readonly deviceId?: string;
}

export interface VideoInputSettings {
  readonly deviceId?: string;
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

/** Browsers overhear a mere wish, and open their default device. */
const exactly = (deviceId: string | undefined) => (deviceId ? { deviceId: { exact: deviceId } } : {});

export function microphoneConstraints({
  deviceId,
  ...processing
}: AudioInputSettings): MediaTrackConstraints {
  return { ...exactly(deviceId), ...processing };
}

export function cameraConstraints({ deviceId }: VideoInputSettings): MediaTrackConstraints {
  return { ...exactly(deviceId), width: { ideal: 1280 }, height: { ideal: 720 }, frameRate: { ideal: 30 } };
}
