import type { IDataEvent } from '#foundation/contract/events';
import type { MediaDevice } from './media';

export interface Output {
  readonly device?: MediaDevice;
  /** From 0 to 100; more than that is as loud as it gets. */
  readonly volumePercent?: number;
}

/** The one place where calls are heard: a stream, or a sound in its stead. */
export interface CallPlayer {
  /** Whether a sound plays, and not a person. */
  readonly announcing: IDataEvent<boolean>;
  /** Also switches while something is playing. */
  setOutput(output: Output): void;
  playStream(stream: MediaStream | undefined, muted: boolean): void;
  playSound(file: string, options: { readonly loop: boolean; readonly muted?: boolean }): void;
  stop(): void;
}
