import type { Observable } from 'rxjs';
import { describeService, observable } from '../../../foundation/contract/messaging';
import type { RingToneInfo } from '../../calls/contract/ring-tones';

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
