import { ContactClientService } from '#api/clients/entities';
import type { ApiClientService } from '#api/contract/api-client';
import { ContactRequest } from '#api/messages/contact-requests';
import { type Address, Company, Person } from '#api/messages/contacts';
import { DaoQueryRequest } from '#api/messages/data-access';
import { PersonDisplayNameFormatter } from '#foundation/contract/formats';
import { wordsForServer } from '#foundation/search';
import type { OutsideCompany } from './outside-company';

const callable = [
  'internalNumber',
  'phone1',
  'phone2',
  'phone3',
  'mobile1',
  'mobile2',
  'phonePrivate',
  'mobilePrivate',
] as const satisfies (keyof Address)[];

/** By which somebody from the address books can be called. */
export function numbersOfContact(contact: unknown): readonly string[] {
  const addresses =
    contact instanceof Company
      ? [contact.billingAddress, contact.shippingAddress]
      : contact instanceof Person
        ? [contact.personAddress]
        : [];
  const numbers = addresses.flatMap((address) => callable.map((field) => address?.[field]?.trim()));
  return [...new Set(numbers.filter((number) => !!number))] as string[];
}

export interface ContactNumber {
  readonly name: string;
  /** Of people from outside. */
  readonly company?: string;
  readonly number: string;
  readonly icon: string;
}

/** The numbers of all others whom the server finds in its address books by these words. */
export async function findContactNumbers(
  api: ApiClientService,
  companyOf: OutsideCompany,
  words: string,
  maxResults: number,
  ownPersonId = 0,
): Promise<ContactNumber[]> {
  const request = ContactRequest.of({ mode: 'Both', excludePersonIds: [ownPersonId] });
  const query = DaoQueryRequest.of({
    searchQuery: wordsForServer(words),
    maxResults,
    fieldList: ['ApiList'],
    request,
    queryEntityDisplays: true,
  });
  const { full = [] } = await new ContactClientService(api).query(query);
  return full.flatMap((contact) => {
    const view =
      contact instanceof Person
        ? {
            name: PersonDisplayNameFormatter.getPersonDisplay(contact),
            company: companyOf(contact.companyId)?.fullDisplay,
            icon: 'icon-person',
          }
        : { name: (contact as Company).name ?? '', icon: 'icon-company' };
    return numbersOfContact(contact).map((number) => ({ ...view, number }));
  });
}
