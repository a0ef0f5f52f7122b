import { Address, type Company, Person } from '../../../api/messages/contacts';

/** In the order in which they are offered. */
export const numberFields = [
  'internalNumber',
  'phone1',
  'phonePrivate',
  'phone2',
  'phone3',
  'mobile1',
  'mobilePrivate',
  'mobile2',
  'fax',
] as const satisfies (keyof Address)[];

export type AddressName = 'personAddress' | 'billingAddress' | 'shippingAddress';

export interface NumberPlace {
  readonly address: AddressName;
  readonly field: (typeof numberFields)[number];
}

/** A person has one address for numbers, a company two. */
export function addressesOf(contact: Person | Company | undefined) {
  if (!contact) return [];
  if (contact instanceof Person) return [{ name: 'personAddress' as const, value: contact.personAddress }];
  return [
    { name: 'billingAddress' as const, value: contact.billingAddress },
    { name: 'shippingAddress' as const, value: contact.shippingAddress },
  ];
}

/** The contact as it should be; the one at hand stays as it is. */
export function withNumber(contact: Person | Company, { address, field }: NumberPlace, number: string) {
  const changed = contact.deepCopy();
  const known = addressesOf(contact).find(({ name }) => name === address)?.value;
  return Object.assign(changed, { [address]: Address.of({ ...known, [field]: number }) });
}
