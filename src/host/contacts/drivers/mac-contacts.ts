import type { ContactProgram } from './program-driver';
import { type ProgramRunner, scriptedProgram } from './run-script';

/** At the first time the system asks the user whether we may. */
const checkAccess = `Application('Contacts').people.length`;

/** Asks for each property of all people at once, as each question to another program takes its time. */
const readContacts = `
const app = Application('Contacts');
const { people } = app;
const all = {
  id: people.id(), company: people.company(), organization: people.organization(),
  firstName: people.firstName(), lastName: people.lastName(), email: people.emails.value(),
  phone: people.phones.value(), label: people.phones.label(),
  street: people.addresses.street(), zip: people.addresses.zip(),
  city: people.addresses.city(), country: people.addresses.country(),
};
const first = (list) => (list && list[0]) || undefined;
const contacts = all.id.map((entryId, i) => {
  const phones = (all.phone[i] || []).map((value, j) => ({ value, label: (all.label[i][j] || '').toLowerCase() }));
  const take = (pattern) => phones.filter(({ label }) => pattern.test(label)).map(({ value }) => value);
  const [mobile, fax] = [take(/mobile|iphone/), take(/fax/)];
  const home = take(/home/).filter((value) => !mobile.includes(value) && !fax.includes(value));
  const work = phones.map(({ value }) => value).filter((value) => ![...mobile, ...fax, ...home].includes(value));
  return {
    entryId,
    entryType: all.company[i] ? 'Company' : 'Person',
    companyName: all.organization[i] || undefined,
    firstName: all.firstName[i] || undefined,
    lastName: all.lastName[i] || undefined,
    address: {
      streetAndNumber: first(all.street[i]), postalCode: first(all.zip[i]),
      location: first(all.city[i]), country: first(all.country[i]), email: first(all.email[i]),
      phone1: work[0], phone2: work[1], phone3: work[2], phonePrivate: home[0],
      mobile1: mobile[0], mobile2: mobile[1], fax: fax[0],
    },
  };
});
const members = app.groups.people.id();
const names = app.groups.name();
const folders = app.groups.id().map((id, i) => ({
  id, name: names[i], contacts: contacts.filter(({ entryId }) => members[i].includes(entryId)),
}));
const grouped = new Set(members.flat());
folders.push({ id: 'others', name: app.name(), contacts: contacts.filter(({ entryId }) => !grouped.has(entryId)) });
JSON.stringify(folders);
`;

export const macContacts = (name: () => string, run?: ProgramRunner): ContactProgram =>
  scriptedProgram(
    {
      driverName: 'MacContacts',
      name,
      program: 'osascript',
      args: (script) => ['-l', 'JavaScript', '-e', script],
      checkAccess,
      readContacts,
    },
    run,
  );
