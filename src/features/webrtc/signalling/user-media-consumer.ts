import type { Subscription } from 'rxjs';
import type { Clock } from '#foundation/clock';
import { RejectionReason } from '#foundation/contract/errors';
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
  private giveUp?: (reason: Error) => void;

  constructor(private readonly options: UserMediaConsumerOptions) {}

  /** Fails with what the user is to be told; also when the call ends while the user is being asked. */
  async openOrChangeUserMedia(type: MediaStreamType, options?: OpenOptions): Promise<void> {
    const { service, webrtcCallId } = this.options;
    const debugInfo = `Call ${webrtcCallId}`;
    if (this.currentStreams && (await service.changeUserMedia(debugInfo, webrtcCallId, type, options)))
      return;
    await new Promise<void>((resolve, reject) => {
      this.close();
      this.giveUp = reject;
      this.subscription = service.openUserMedia(debugInfo, webrtcCallId, type, options).subscribe({
        next: (streams) => {
          this.noteTimes(streams);
          this.currentStreams = streams;
          this.options.onChange(streams);
          resolve();
        },
        error: (error: unknown) => {
          this.currentStreams = undefined;
          reject(error);
        },
        complete: () => {
          const had = this.currentStreams;
          this.currentStreams = undefined;
          reject(RejectionReason.internal('completed before first value'));
          if (had) this.options.onLost();
        },
      });
    });
  }

  close(): void {
    this.currentStreams = undefined;
    this.subscription?.unsubscribe();
    this.subscription = undefined;
    this.giveUp?.(RejectionReason.internal('The media are no longer needed'));
  }

  private noteTimes({ mute }: UserMediaStreams): void {
    const now = this.options.clock.now();
    this.openSince ??= now;
    if (this.currentStreams && this.currentStreams.mute !== mute) this.lastMuteChange = now;
  }
}
