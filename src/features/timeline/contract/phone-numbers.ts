import type { Observable } from 'rxjs';
import type { NumberType } from '#api/messages/active-calls';
import type { AddressbookEntry } from '#host/contract/addressbooks';

/** Who knew the number: the presence list, answers that others had asked for, this computer's contacts, or the server. */
export type ResolutionSource =
  'Presence' | 'KnownRoutes' | 'Normalize' | 'Emergency' | 'LocalAddress' | 'Server';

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
  /** The contact of this computer that has the number, and where it is from. */
  readonly addressbookEntry?: AddressbookEntry;
  readonly addressbookName?: string;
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
