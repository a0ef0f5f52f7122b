import type { Data } from '#api/contract/messages';
import type { Address, Company, Person } from '#api/messages/contacts';
import { VcardAddress, VcardPerson } from '#api/messages/presence';
import { hasValues } from '#foundation/equality/presence';
import type { EntityDisplayService } from '#ui/frame/contract/entity-display';
import { isPersonCard, type Vcard } from '../contract/vcards';
import { getUserTypeFromEntityDisplay } from '../displays/user-type';

const isSet = (value: unknown) => (Array.isArray(value) ? hasValues(value) : !!value);

/** Each value of the first wins where there is one. */
function fillGaps<T extends object>(first: T, second: T): T {
  const names = Object.keys(first) as (keyof T)[];
  return Object.fromEntries(
    names.map((name) => [name, isSet(first[name]) ? first[name] : second[name]]),
  ) as T;
}

function mergeVcardAddress(first?: Data<VcardAddress>, second?: Data<VcardAddress>) {
  return VcardAddress.deepCopy(first && second ? fillGaps(first, second) : (first ?? second));
}

/** Two sources know the same person; what came last is the first. */
export function mergeVcards(first: Vcard | undefined, second: Vcard | undefined): Vcard | undefined {
  if (!first || !second) return first ?? second;
  if (!isPersonCard(first)) return first;
  if (!isPersonCard(second)) return second;
  return VcardPerson.of({
    ...(fillGaps(first, second) as VcardPerson),
    gender: [first.gender, second.gender].find((gender) => gender !== 'Unspecified') ?? 'Unspecified',
    personAddress: mergeVcardAddress(first.personAddress, second.personAddress),
    companyAddress: mergeVcardAddress(first.companyAddress, second.companyAddress),
  });
}

/** A part of what is stored now, and the rest as it was known. */
export function withGapsFilled(part: Vcard, known: Vcard): Vcard {
  if (isPersonCard(part) || isPersonCard(known)) return mergeVcards(part, known) ?? part;
  return {
    ...fillGaps(part, known),
    billingAddress: mergeVcardAddress(part.billingAddress, known.billingAddress),
    shippingAddress: mergeVcardAddress(part.shippingAddress, known.shippingAddress),
  };
}

function getVcardAddress(address: Data<Address> | undefined): VcardAddress | undefined {
  if (!address) return undefined;
  const { internalNumber: phoneInternal, email, preferredEmail = 'Email1', email1, email2, email3 } = address;
  const chosen = { Email1: email1, Email2: email2, Email3: email3 }[preferredEmail];
  return VcardAddress.of({ ...address, phoneInternal, email: email || chosen });
}

export interface CardSources {
  readonly displays: Pick<EntityDisplayService, 'get'>;
  /** Fills in what an address book leaves out. */
  readonly known?: Vcard;
  readonly shortCompanyName?: boolean;
}

export function personCard(person: Person, { displays, known, shortCompanyName }: CardSources): VcardPerson {
  const { id, firstName, lastName, personAddress: address, salutation, usersIds } = person;
  const company = displays.get('Company', person.companyId);
  const cached = isPersonCard(known) ? known : undefined;
  return VcardPerson.of({
    jid: address ? address.chatId : cached?.jid,
    personId: id,
    vcardPersonUserType:
      getUserTypeFromEntityDisplay(displays.get('Person', id) ?? {}) ??
      (hasValues(usersIds) ? 'User' : 'NoUser'),
    gender: salutation === 'Female' || salutation === 'Male' ? salutation : 'Unspecified',
    fullDisplay: [firstName, lastName].filter(Boolean).join(' ').trim(),
    firstName,
    lastName,
    title: person.title,
    companyName: (shortCompanyName ? company?.shortDisplay : company?.fullDisplay) || cached?.companyName,
    position: person.position,
    func: person.func,
    personAddress: getVcardAddress(address) ?? VcardAddress.deepCopy(cached?.personAddress),
    companyAddress: VcardAddress.deepCopy(cached?.companyAddress),
    imageAttachementId: person.personImages?.[0]?.id,
    superiorId: person.superiorId,
  });
}

export function companyCard(company: Company, { known }: CardSources): Vcard {
  const { id: contactId, name, companyNumber, companyImages: images } = company;
  const cached = known && !isPersonCard(known) ? known : undefined;
  return {
    contactId,
    name,
    companyNumber,
    billingAddress: getVcardAddress(company.billingAddress) ?? cached?.billingAddress,
    shippingAddress: getVcardAddress(company.shippingAddress) ?? cached?.shippingAddress,
    imageAttachementId: images ? images[0]?.id : cached?.imageAttachementId,
  };
}
