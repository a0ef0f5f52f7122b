/*
 * Fills the store with the company's master data, from holidays and tariffs to address books, and
 * has the call records added. Entities refer to each other by fixed ids, so a changed number has
 * to change wherever it is repeated, also in other modules. The two closing loops work on users
 * and contacts that are already stored, which is why the caller adds people and customers first.
 */
import { AccessControl, AccessControlAccessRight, AddressBook } from '#api/messages/address-books';
import { Bank, BillingType, Campaign, Tariff } from '#api/messages/master-data';
import { NumberBlock } from '#api/messages/numbers';
import { Division, Holiday, HolidayCollection } from '#api/messages/organisation';
import { UserAppKey } from '#api/messages/user-security';
import type { User } from '#api/messages/users';
import { searchnameOf } from '../entities/displays';
import type { EntityStore } from '../entities/store';
import { addCallRecords } from './call-records';
import { addressBookId, companyId, groupId, locationId, supportTeamId, tenantId } from './ids';

/**
 * Gives the name in both languages as a fragment to spread into an entity's fields.
 */
const named = (de: string, en: string) => ({
  name_i18n: new Map([
    ['de', de],
    ['en', en],
  ]),
});

const holidays = [
  ['Neujahr', '01-01'],
  ['Tag der Arbeit', '05-01'],
  ['Tag der Deutschen Einheit', '10-03'],
  ['Allerheiligen', '11-01'],
  ['1. Weihnachtstag', '12-25'],
  ['2. Weihnachtstag', '12-26'],
] as const;

/** What only administrators see of the company. */
export function addOrganisation(store: EntityStore, lena: { readonly userId: number }): void {
  const { userId } = lena;
  const calendarId = 1001;
  store.put(
    'HolidayCollection',
    HolidayCollection.of({ id: calendarId, companyId, name: 'Nordrhein-Westfalen' }),
  );
  for (const [index, [name, day]] of holidays.entries()) {
    // A date with a time but no zone is read as local time, so the holiday starts at the server's
    // own midnight. Without the time it would be read as UTC and could fall on another local day.
    const date = new Date(`${new Date().getFullYear()}-${day}T00:00`);
    // The position in the list makes the id: Neujahr gets 1011 and the last of the six 1016, so a
    // longer list must stay below 1031.
    store.put('Holiday', Holiday.of({ id: 1011 + index, holidayCollectionId: calendarId, name, date }));
  }
  store.put('Division', Division.of({ id: 1031, tenantId, ...named('Service', 'Service') }));
  store.put('Division', Division.of({ id: 1032, tenantId, ...named('Verwaltung', 'Administration') }));
  store.put(
    'BillingType',
    BillingType.of({ id: 1041, tenantId, intervalType: 'Monthly', ...named('Grundgebühr', 'Basic charge') }),
  );
  const tariff = {
    name: 'Flat 20',
    displayName: 'Alle Gespräche ins Festnetz',
    flatCharge: 19.9,
    intervalId: 1,
    version: 2,
  };
  store.put('Tariff', Tariff.of({ ...tariff, id: 1046, companyId }));
  store.put('Bank', Bank.of({ id: 1051, name: 'Musterbank Köln', bankCode: '37000000', swift: 'MUSTDEKK' }));
  // The customer company 91 names this campaign by its id, 1061.
  store.put(
    'Campaign',
    Campaign.of({ id: 1061, teamId: supportTeamId, name: 'Herbstaktion', activeFlag: true }),
  );
  store.put(
    'NumberBlock',
    NumberBlock.of({
      id: 1071,
      companyId,
      locationId,
      numberblock: '+49 221 4710-100 bis 299',
      comment: 'Hauptanschluss',
    }),
  );
  store.put('UserAppKey', UserAppKey.of({ id: 1081, userId, name: 'Kalender', webdav: true, active: true }));

  addCallRecords(store, Date.now());

  // Everyone may read the customers' address book; the sales group has an entry of its own with a
  // mask. The group is found by its department's name, so the spelling must match the one in the
  // list of people.
  const accessRights = [
    AccessControlAccessRight.of({ everyone: true, rightRead: true }),
    AccessControlAccessRight.of({ groupDetachedId: groupId('Vertrieb'), rightRead: true, rightMask: 4 }),
  ];
  store.put(
    'AddressBook',
    AddressBook.of({
      id: addressBookId,
      userId,
      name: 'Kunden',
      accessControl: AccessControl.of({ accessRights }),
    }),
  );
  store.put('AddressBook', AddressBook.of({ id: addressBookId + 1, userId: 201, name: 'Messe', priv: true }));
  for (const user of store.all('User') as User[]) {
    // Spreads the last logins over the past 19 hours: id 201 gives 201 % 20 = 1, one hour ago, and
    // a multiple of 20 gives the present moment.
    user.lastPasswordUse = new Date(Date.now() - (user.id % 20) * 3_600_000);
  }
  // Search names come from the finished contacts, so a contact added after this loop would have to
  // get its own.
  for (const contact of store.all('Contact'))
    store.put('Contact', Object.assign(contact, { searchname: searchnameOf(contact) }));
}
