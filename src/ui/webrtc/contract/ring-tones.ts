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

/** The tone of one caller, or of one line. */
export interface RingtoneSettings {
  readonly ringtoneFile?: string;
  readonly ringtoneVolumePercentage?: number;
}

/** What the user has chosen for the sounds of calls. */
export interface CallSoundSettings {
  readonly ringToneWebRtcEnabled?: boolean;
  readonly ringTonePhoneEnabled?: boolean;
  readonly ringToneFile?: string;
  readonly ringToneVolumePercent?: number;
  readonly callWaitingFile?: string;
  readonly callWaitingVolumePercent?: number;
  readonly internalCallFile?: string;
  readonly internalCallVolumePercent?: number;
  readonly contactRingtoneSettings?: ReadonlyMap<number, RingtoneSettings>;
  readonly routeRingtoneSettings?: ReadonlyMap<string, RingtoneSettings>;
  readonly audioNotificationOutputDeviceId?: string;
  readonly hangupFile?: string;
}
