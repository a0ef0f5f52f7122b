import { Address, type Company, Person } from '#api/messages/contacts';

/** In the order in which they are offered. */
const numberFields = [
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

const labels = {
  phone2: 'denotationPhone2',
  phone3: 'denotationPhone3',
  mobile2: 'denotationMobile2',
} as const;

export type AddressName = 'personAddress' | 'billingAddress' | 'shippingAddress';

export interface NumberPlace {
  readonly address: AddressName;
  readonly field: (typeof numberFields)[number];
}

/** A person has one address for numbers, a company two. */
function addressesOf(contact: Person | Company | undefined) {
  if (!contact) return [];
  if (contact instanceof Person) return [{ name: 'personAddress' as const, value: contact.personAddress }];
  return [
    { name: 'billingAddress' as const, value: contact.billingAddress },
    { name: 'shippingAddress' as const, value: contact.shippingAddress },
  ];
}

export function placesOf(contact: Person | Company | undefined) {
  return addressesOf(contact).flatMap(({ name: address, value }) =>
    numberFields.map((field) => ({
      address,
      field,
      present: value?.[field],
      // What the user has called the number.
      label: field in labels ? value?.[labels[field as keyof typeof labels]] : undefined,
    })),
  );
}

export const numberAt = (contact: Person | Company, { address, field }: NumberPlace): string =>
  placesOf(contact).find((one) => one.address === address && one.field === field)?.present ?? '';

const isPrivate = ({ field }: NumberPlace) => ['phonePrivate', 'mobilePrivate'].includes(field);

/** Nobody loses a number by saving at once; a number from outside is no extension, and rarely that of somebody's home. */
export function firstFreePlace(contact: Person | Company): NumberPlace | undefined {
  const free = placesOf(contact).filter(({ field, present }) => field !== 'internalNumber' && !present);
  return free.find((place) => !isPrivate(place)) ?? free[0];
}

/** The contact as it should be; the one at hand stays as it is. */
export function withNumber(contact: Person | Company, { address, field }: NumberPlace, number: string) {
  const changed = contact.deepCopy();
  const known = addressesOf(contact).find(({ name }) => name === address)?.value;
  return Object.assign(changed, { [address]: Address.of({ ...known, [field]: number }) });
}
