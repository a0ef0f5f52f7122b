import type { Data } from '#api/contract/messages';
import type { VcardAddress } from '#api/messages/presence';
import type { PersonPresence, RoutePresence } from '../contract/presence';
import { isPersonCard, type Vcard } from '../contract/vcards';

export type LineType = 'PhoneNumber' | 'Email' | 'FaxNumber' | 'Url' | 'Jid' | 'PlainText';

/** One way to reach somebody, or one thing to know about them. */
export interface ContactLine {
  readonly type: LineType;
  /** Of the text below the value. */
  readonly labelKey: string;
  /** In place of it, such as what a user has called the number. */
  readonly label?: string;
  readonly icon: string;
  readonly value: string;
  /** By which quick dial keys find a person's number, also after it has changed. */
  readonly contactNumberType?: string;
}

type Address = Data<VcardAddress>;
type Field = readonly [
  name: keyof Address,
  type: LineType,
  icon: string,
  labelKey: string,
  label?: keyof Address,
];

const fields: readonly Field[] = [
  ['phoneInternal', 'PhoneNumber', 'phone', 'people.number.internal'],
  ['phone1', 'PhoneNumber', 'phone-out', 'people.number.office'],
  ['phone2', 'PhoneNumber', 'phone-out', 'people.number.further', 'denotationPhone2'],
  ['phone3', 'PhoneNumber', 'phone-out', 'people.number.further', 'denotationPhone3'],
  ['mobile1', 'PhoneNumber', 'mobile', 'people.number.mobile'],
  ['mobile2', 'PhoneNumber', 'mobile', 'people.number.mobile', 'denotationMobile2'],
  ['phonePrivate', 'PhoneNumber', 'home', 'people.number.private'],
  ['mobilePrivate', 'PhoneNumber', 'mobile', 'people.number.mobilePrivate'],
  ['fax', 'FaxNumber', 'fax', 'people.number.fax'],
  ['email', 'Email', 'mail', 'generic.email'],
  ['website', 'Url', 'globe', 'people.website'],
];

function linesOfAddress(address: Address | undefined, isPersonal: boolean): ContactLine[] {
  return fields.flatMap(([name, type, icon, labelKey, label]) => {
    const value = address?.[name]?.trim();
    if (!value) return [];
    const contactNumberType = isPersonal && type === 'PhoneNumber' ? `personAddress.${name}` : undefined;
    return { type, icon, labelKey, label: label && address?.[label], value, contactNumberType };
  });
}

const postalLine = (address: Address | undefined): ContactLine[] => {
  const town = [address?.postalCode, address?.location].filter(Boolean).join(' ');
  const value = [address?.streetAndNumber, town].filter(Boolean).join(', ');
  return value ? [{ type: 'PlainText', icon: 'location', labelKey: 'people.address', value }] : [];
};

const numberLine = (value: string, labelKey: string, icon = 'phone'): ContactLine => ({
  type: 'PhoneNumber',
  icon,
  labelKey,
  value,
});

export interface CardSubject {
  readonly vcard?: Vcard;
  readonly person?: PersonPresence;
  readonly route?: RoutePresence;
  /** What was dialled, clicked or typed. */
  readonly number?: string;
}

/** Everything that a dial card lists; each value once, in the order in which people would try it. */
export function createLines(
  { vcard, person, route, number }: CardSubject,
  isSameNumber: (a: string, b: string) => boolean,
): ContactLine[] {
  const card = vcard ?? person?.vcard;
  const jid = person?.jid ?? (isPersonCard(card) ? card.jid : undefined);
  const addresses = isPersonCard(card)
    ? [card.personAddress, card.companyAddress]
    : [card?.billingAddress, card?.shippingAddress];
  const lines = [
    ...addresses.flatMap((address, at) => linesOfAddress(address, isPersonCard(card) && at === 0)),
    ...(route?.internalNumber ? [numberLine(route.internalNumber, 'people.number.internal')] : []),
    ...(route?.numbers ?? []).map((value) => numberLine(value, 'people.number.office', 'phone-out')),
    ...addresses.flatMap(postalLine),
    ...(jid ? [{ type: 'Jid' as const, icon: 'chat', labelKey: 'app.rooms.jid', value: jid }] : []),
  ];
  if (number && !lines.some(({ type, value }) => type === 'PhoneNumber' && isSameNumber(value, number))) {
    lines.unshift(numberLine(number, 'people.number'));
  }
  return lines.filter(({ value }, at) => lines.findIndex((line) => isSameValue(line.value, value)) === at);
}

const compact = (text: string) => text.replaceAll(/\s/g, '').toLowerCase();
export const isSameValue = (a: string, b: string) => compact(a) === compact(b);
