import type { Observable } from 'rxjs';
import type { Data } from '#api/contract/messages';
import type { VcardAddress, VcardPerson } from '#api/messages/presence';
import type { IEvent } from '#foundation/contract/events';

/** The business card of a company. */
export interface ContactInfo {
  readonly contactId: number;
  readonly name?: string;
  readonly companyNumber?: string;
  readonly billingAddress?: Data<VcardAddress>;
  readonly shippingAddress?: Data<VcardAddress>;
  /** The server spells it so. */
  readonly imageAttachementId?: number;
  readonly imageDataMimeType?: string;
  readonly imageDataBase64?: string;
  readonly imageUrl?: string;
}

export type Vcard = Data<VcardPerson> | ContactInfo;

export const isPersonCard = (card: Vcard | undefined): card is Data<VcardPerson> =>
  !!card && !('contactId' in card);

/** The business cards of people and companies, whether they come from the chat or from an address book. */
export abstract class VcardService {
  /** How long a view waits for a card before it goes on without. */
  static readonly DEFAULT_TIMEOUT_MSECS = 30_000;

  /** A timeout of 0 waits without limit. */
  abstract observeVcard(timeoutMsecs: number, contactId?: number, jid?: string): Observable<Vcard>;
  abstract getVcard(timeoutMsecs: number, contactId?: number, jid?: string): Promise<Vcard>;
  /** For whoever may call what stands on a card: what is known stays in sight until the answer has come. */
  abstract refresh(contactId: number | undefined): void;
  /** Asks nobody. */
  abstract getVcardCached(contactId?: number, jid?: string): Vcard | undefined;
  abstract readonly onVcardUpdate: IEvent<Vcard>;
}
