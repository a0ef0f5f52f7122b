import { type AddressbookEntry, allContacts } from '../../contract/addressbooks';

export const personalContacts = 'personal';
export const orgContacts = 'org';

interface PostalAddress {
  readonly street?: string;
  readonly postalCode?: string;
  readonly city?: string;
  readonly countryOrRegion?: string;
}

interface Named {
  readonly id: string;
  readonly companyName?: string;
  readonly givenName?: string;
  readonly surname?: string;
}

export interface OrgContact extends Named {
  readonly mail?: string;
  readonly phones?: readonly { readonly type?: string; readonly number?: string }[];
  readonly addresses?: readonly PostalAddress[];
}

export interface PersonalContact extends Named {
  readonly parentFolderId?: string;
  readonly emailAddresses?: readonly { readonly address?: string }[];
  readonly mobilePhone?: string;
  readonly businessPhones?: readonly string[];
  readonly homePhones?: readonly string[];
  readonly businessAddress?: PostalAddress;
  readonly businessHomePage?: string;
}

/** Some accounts have internal paths in place of addresses. */
const emailOf = (text: string | undefined) => (text?.includes('@') && !text.includes('/') ? text : undefined);

const postal = (address: PostalAddress | undefined) => ({
  streetAndNumber: address?.street,
  postalCode: address?.postalCode,
  location: address?.city,
  country: address?.countryOrRegion,
});

const named = ({ id, companyName, givenName, surname }: Named) => ({
  entryId: id,
  entryType: 'Person' as const,
  companyName,
  firstName: givenName,
  lastName: surname,
});

export function entryFromOrgContact(providerId: string, contact: OrgContact): AddressbookEntry {
  const phone = (wanted: string) => contact.phones?.find(({ type }) => type === wanted)?.number || undefined;
  return {
    ...named(contact),
    providerId,
    addressbookIds: [allContacts, orgContacts],
    address: {
      ...postal(contact.addresses?.[0]),
      phone1: phone('business'),
      mobile1: phone('mobile'),
      email: emailOf(contact.mail),
    },
  };
}

export function entryFromPersonalContact(providerId: string, contact: PersonalContact): AddressbookEntry {
  const { parentFolderId, businessPhones = [], homePhones = [] } = contact;
  return {
    ...named(contact),
    providerId,
    addressbookIds: [allContacts, personalContacts, ...(parentFolderId ? [parentFolderId] : [])],
    address: {
      ...postal(contact.businessAddress),
      phone1: businessPhones[0] || undefined,
      phone2: businessPhones[1] || undefined,
      phone3: businessPhones[2] || undefined,
      phonePrivate: homePhones[0] || undefined,
      mobile1: contact.mobilePhone || undefined,
      email: emailOf(contact.emailAddresses?.[0]?.address),
      website: contact.businessHomePage,
    },
  };
}
