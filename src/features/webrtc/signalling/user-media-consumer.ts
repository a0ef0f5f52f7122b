import type { Subscription } from 'rxjs';
import type { Clock } from '#foundation/clock';
import type { MediaStreamType, OpenOptions, UserMediaService, UserMediaStreams } from '../contract/media';

export interface UserMediaConsumerOptions {
  readonly service: UserMediaService;
  readonly webrtcCallId: number;
  readonly clock: Clock;
  onChange(streams: UserMediaStreams): void;
  /** Another call has them now. */
  onLost(): void;
}

/** Microphone, camera and screen of one call, as long as it has them. */
export class UserMediaConsumer {
  currentStreams?: UserMediaStreams;
  /** Since when the user can be heard, and since when the way it is now. */
  openSince?: number;
  lastMuteChange?: number;
  private subscription?: Subscription;
  private settle?: (open: boolean) => void;

  constructor(private readonly options: UserMediaConsumerOptions) {}

  /**
   * Fails with what the user is to be told. False when something else was wanted before they were open: another kind of
   * media, a hold, the end of the call, or another call.
   */
  async openOrChangeUserMedia(type: MediaStreamType, options?: OpenOptions): Promise<boolean> {
    const { service, webrtcCallId } = this.options;
    const { subscription } = this;
    const debugInfo = `Call ${webrtcCallId}`;
    if (this.currentStreams && (await service.changeUserMedia(debugInfo, webrtcCallId, type, options)))
      return true;
    if (this.subscription !== subscription) return false;
    return new Promise<boolean>((resolve, reject) => {
      this.close();
      this.settle = resolve;
      this.subscription = service.openUserMedia(debugInfo, webrtcCallId, type, options).subscribe({
        next: (streams) => {
          this.noteTimes(streams);
          this.currentStreams = streams;
          this.options.onChange(streams);
          resolve(true);
        },
        error: (error: unknown) => {
          this.currentStreams = undefined;
          reject(error);
        },
        complete: () => {
          this.close();
          this.options.onLost();
        },
      });
    });
  }

  close(): void {
    this.currentStreams = undefined;
    this.subscription?.unsubscribe();
    this.subscription = undefined;
    this.settle?.(false);
  }

  private noteTimes({ mute }: UserMediaStreams): void {
    const now = this.options.clock.now();
    this.openSince ??= now;
    if (this.currentStreams && this.currentStreams.mute !== mute) this.lastMuteChange = now;
  }
}
