import type { Observable } from 'rxjs';
import type { RingToneInfo } from '#features/calls/contract/ring-tones';
import { describeService, observable } from '#foundation/contract/messaging';

/** What one window wants to be heard of the calls that it knows. */
export interface ToneWishes {
  readonly webRtc: readonly RingToneInfo[];
  readonly phone: readonly RingToneInfo[];
  readonly callOpen: boolean;
}

/** Rings for all windows together. */
export abstract class RingToneService {
  /** Holds for as long as somebody is subscribed, so a window that ends or crashes wants nothing any more. */
  abstract wish(wishes: ToneWishes): Observable<void>;
}

export const ringToneDescription = describeService(RingToneService, 'ringTones', { wish: observable() });
