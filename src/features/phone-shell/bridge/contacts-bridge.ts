import type { IEvent } from '#foundation/contract/events';
import { call, describeService, event } from '#foundation/contract/messaging';
import { listOf, optional, record, text } from './records';

/** A contact as the phone keeps it. */
export interface MobileContact {
  readonly identifier: string;
  readonly organizationName?: string;
  readonly firstName?: string;
  readonly lastName?: string;
  readonly phoneNumbers: readonly string[];
  readonly emailAddresses: readonly string[];
  readonly street?: string;
  readonly city?: string;
  readonly postalCode?: string;
  readonly country?: string;
  readonly website?: string;
  readonly thumbnailUrl?: string;
}

export interface FoundContacts {
  readonly contacts: readonly MobileContact[];
  readonly haveMore: boolean;
}

/** The phone's own address book. */
export abstract class ContactsBridge {
  abstract readonly contactsRevision: IEvent;
  abstract findByNumber(number: string, loadImages: boolean): Promise<MobileContact | undefined>;
  abstract findByText(
    searchText: string | undefined,
    firstIndex: number,
    maxResults: number,
    loadImages: boolean,
  ): Promise<FoundContacts>;
}

const mobileContact = record<MobileContact>({
  identifier: text,
  organizationName: optional(text),
  firstName: optional(text),
  lastName: optional(text),
  phoneNumbers: (value) => listOf(text)(value ?? []),
  emailAddresses: (value) => listOf(text)(value ?? []),
  street: optional(text),
  city: optional(text),
  postalCode: optional(text),
  country: optional(text),
  website: optional(text),
  thumbnailUrl: optional(text),
});

export const contactsBridgeDescription = describeService(ContactsBridge, 'contactsBridge', {
  contactsRevision: event(),
  findByNumber: call({ result: optional(mobileContact) }),
  findByText: call({
    result: record<FoundContacts>({
      contacts: listOf(mobileContact),
      haveMore: (value) => value === true,
    }),
  }),
});
