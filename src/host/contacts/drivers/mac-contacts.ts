import type { ContactProgram } from './program-driver';
import { type ProgramRunner, readByScript } from './run-script';

/** The system asks the user at the first time whether we may. */
const script = `
const app = Application('Contacts');
const of = (list, label) => list.filter((one) => (one.label() || '').toLowerCase().includes(label));
const read = (person) => {
  const phones = person.phones();
  const value = (list, index = 0) => (list[index] ? list[index].value() : undefined);
  const isMobile = (phone) => /mobile|iphone/i.test(phone.label() || '');
  const isFax = (phone) => /fax/i.test(phone.label() || '');
  const home = of(phones, 'home').filter((phone) => !isMobile(phone) && !isFax(phone));
  const work = phones.filter((phone) => !isMobile(phone) && !isFax(phone) && !home.includes(phone));
  const address = person.addresses()[0];
  return {
    entryId: person.id(),
    entryType: person.company() ? 'Company' : 'Person',
    companyName: person.organization() || undefined,
    firstName: person.firstName() || undefined,
    lastName: person.lastName() || undefined,
    address: {
      streetAndNumber: address && address.street(), postalCode: address && address.zip(),
      location: address && address.city(), country: address && address.country(),
      phone1: value(work), phone2: value(work, 1), phone3: value(work, 2), phonePrivate: value(home),
      mobile1: value(phones.filter(isMobile)), mobile2: value(phones.filter(isMobile), 1),
      fax: value(phones.filter(isFax)), email: value(person.emails()),
    },
  };
};
const folder = (id, name, people) => ({ id, name, contacts: people.map(read) });
const groups = app.groups().map((group) => folder(group.id(), group.name(), group.people()));
const grouped = new Set(groups.flatMap((group) => group.contacts.map((contact) => contact.entryId)));
const others = app.people().filter((person) => !grouped.has(person.id()));
JSON.stringify([...groups, folder('others', 'Contacts', others)]);
`;

export const macContacts = (name: () => string, run?: ProgramRunner): ContactProgram => ({
  driverName: 'MacContacts',
  name,
  readContacts: () => readByScript('osascript', ['-l', 'JavaScript', '-e', script], run),
});
