import type { Observable } from 'rxjs';
import type { NumberType } from '../../../api/messages/active-calls';

/** Who knew the number: the presence list, answers that others had asked for, or the server. */
export type ResolutionSource = 'Presence' | 'KnownRoutes' | 'Normalize' | 'Emergency' | 'Server';

/** What a number leads to. */
export interface PhoneNumberResolution {
  readonly source: ResolutionSource;
  readonly numberType: NumberType;
  readonly resolvedNumber?: string;
  readonly normalizedNumber?: string;
  readonly displayNumber?: string;
  readonly displayName?: string;
  /** 0 when there is none. */
  readonly routeId: number;
  readonly companyId: number;
  readonly personId: number;
}

export abstract class PhoneNumberService {
  /** Nothing for an empty text. */
  abstract resolve(number: string): Promise<PhoneNumberResolution | undefined>;
  /** Begins with what can be said at once. */
  abstract resolveObserve(number: string): Observable<PhoneNumberResolution>;
  /** Dialled to the world outside. */
  abstract isPublicNumber(number: string): Promise<boolean>;
  abstract isInternalNumber(number: string): Promise<boolean>;
}
