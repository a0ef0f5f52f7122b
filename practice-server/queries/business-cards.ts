/*
 * Reads the plain text of a business card with regular expressions into a company, a person and an
 * address that both share, then searches the store for contacts of the same name. Nothing is
 * saved. Details that aren't found stay undefined, and without a company name or a last name that
 * half of the answer is left out.
 */
import { Address, Company, Person, VcardScannerResponse } from '#api/messages/contacts';
import type { EntityDisplay } from '#api/messages/data-access';
import { displayOf } from '../entities/displays';
import type { EntityStore } from '../entities/store';
import { type Handler, Refusal } from './exchange';

const companyForm = /\b(GmbH|AG|KG|UG|SE|Ltd|Inc|e\. ?V\.)/;
/**
 * Skips from the label to the first digit or plus: "Tel.: +49 30 123-45" gives "+49 30 123-45".
 * Only the source of the given expression is used, and case doesn't matter.
 */
const numberOf = (text: string, kind: RegExp) =>
  new RegExp(`(?:${kind.source})[^+\\d]*([+\\d][\\d ()/-]+)`, 'i').exec(text)?.[1]?.trim();

/** Understands cards that have a company with its legal form, a name of two words, and labelled numbers. */
export function scanCard(store: EntityStore, text: Parameters<Handler>[0]): VcardScannerResponse {
  if (typeof text !== 'string') throw new Refusal('INVALID_QUERY', 'Send the text of the card.');
  const lines = text.split('\n').map((line) => line.trim());
  const companyName = lines.find((line) => companyForm.test(line));
  // The company's line has to be left out first, as "Becker AG" would pass for a first and a last
  // name.
  const [, firstName, lastName] =
    lines
      .filter((line) => line !== companyName)
      .map((line) => /^(?:Dr\. )?(\p{Lu}\p{Ll}+) (\p{Lu}[\p{L}-]+)$/u.exec(line))
      .find((found) => found) ?? [];
  const [, postalCode, location] = /\b(\d{5}) (\p{Lu}[\p{L} ]+)/u.exec(text) ?? [];
  // A street is a line that ends in a word and a number, like "Lindenweg 12a"; three digits in a
  // row rule a line out, as in most phone numbers.
  const address = {
    streetAndNumber: lines.find((line) => /\p{L}+ \d+ ?[a-z]?$/u.test(line) && !/\d{3}/.test(line)),
    postalCode,
    location,
  };
  const email = /\S+@\S+/.exec(text)?.[0];
  const phone1 = numberOf(text, /Tel\.?|Telefon|Phone/);
  const known = store.all('Contact') as (Person | Company)[];
  // The tests with !! keep a card without a name from matching contacts that have none either.
  const same = known.filter((contact) =>
    contact instanceof Person
      ? !!lastName && contact.lastName === lastName && contact.firstName === firstName
      : !!companyName && (contact as Company).name === companyName,
  );
  return VcardScannerResponse.of({
    company: companyName
      ? Company.of({ name: companyName, billingAddress: Address.of({ ...address, phone1 }) })
      : undefined,
    person: lastName
      ? Person.of({
          firstName,
          lastName,
          personAddress: Address.of({ ...address, phone1, email, mobile1: numberOf(text, /Mobil\w*/) }),
        })
      : undefined,
    duplicateCompanies: same.filter((contact) => contact instanceof Company).map(({ id }) => id),
    duplicatePersons: same.filter((contact) => contact instanceof Person).map(({ id }) => id),
    dependendData: same.map((contact) => displayOf(contact) as EntityDisplay),
  });
}
