/*
 * Builds the sample company in a new store: first the tenant, location and domain, then roles and
 * groups, then each person with devices, line and user, and finally the support team, customers
 * and the rest of the master data. Entities point to each other by ids that are known beforehand,
 * so a reference may be stored before its target. Accounts decide who becomes a user; people
 * without one still get a contact, phones and a line. The organisation has to come after people
 * and customers, because it goes over the users and contacts in the store.
 */
import { Address, Company, Person, Tenant } from '#api/messages/contacts';
import { AnsweringMachine, BridgeDevice, SipPhone } from '#api/messages/devices';
import { Group, Location, Team } from '#api/messages/organisation';
import { Role } from '#api/messages/roles';
import { GroupRoute, PersonRoute, VoipRouteRing } from '#api/messages/routes';
import { Settings, User } from '#api/messages/users';
import { VoipDomain } from '#api/messages/voip-domains';
import { EntityStore } from '../entities/store';
import { type Account, domain, rightsOf } from './accounts';
import { tenantAdditions } from './additions';
import { addCategories } from './categories';
import { changeLog } from './change-log';
import {
  addressBookId,
  addressId,
  appPhoneId,
  companyId,
  groupId,
  locationId,
  mobileId,
  phoneId,
  roleIds,
  routeId,
  supportLineId,
  supportTeamId,
  tenantId,
  userId,
  voiceMailId,
  voipDomainId,
} from './ids';
import { addNumberLists } from './number-lists';
import { addOrganisation } from './organisation';
import { agents, departments, type PersonData, people } from './people';
import { stateAtStart } from './phone-states';

const outside = (extension: string) => `+49 221 4710-${extension}`;
/**
 * The last two digits of the id end the number: Katharina has id 108 and gets +49 171 39200 8, the
 * very number her calls are redirected to at the start of the day.
 */
const mobile = (person: PersonData) => `+49 171 39200 ${person.id % 100}`;

/** The company as it stands at every start. */
export function createCompany(accounts: readonly Account[]): EntityStore {
  // Each call begins with an empty store, so changes made to an earlier company do not carry over.
  // The list of people is shared, though, and includes everybody hired by then.
  const store = new EntityStore();
  const headquarters = Address.of({
    id: 1,
    streetAndNumber: 'Hafenstraße 12',
    postalCode: '50667',
    location: 'Köln',
    country: 'DE',
  });
  store.put('Tenant', Tenant.of({ id: tenantId, name: 'Orvane', mailDomains: domain, ...tenantAdditions }));
  store.put(
    'Location',
    Location.of({ id: locationId, companyId, name: 'Köln', locationAddress: headquarters }),
  );
  store.put(
    'VoipDomain',
    VoipDomain.of({ id: voipDomainId, companyId, name: domain, timezone: 'Europe/Berlin' }),
  );
  store.put(
    'Contact',
    Company.of({
      id: companyId,
      tenantId,
      name: 'Orvane GmbH',
      shortName: 'Orvane',
      billingAddress: headquarters,
    }),
  );

  // Three of the four roles get an entity; 'none' has no rights to describe.
  for (const [name, role] of [
    ['Administration', 'admin'],
    ['Teamleitung', 'lead'],
    ['Benutzer', 'user'],
  ] as const) {
    store.put('Role', Role.of({ id: roleIds[role], tenantId, companyId, name, rights: rightsOf(role) }));
  }
  // A department in which nobody has an account still gets its group, with no users, because the
  // lines of its people refer to it.
  for (const name of departments) {
    const members = people.filter(({ department }) => department === name);
    const usersIds = accountsOf(members, accounts).map(({ user }) => user.userId!);
    store.put('Group', Group.of({ id: groupId(name), tenantId, companyId, name, usersIds }));
  }
  // At most one account is expected per person; without one the index gives undefined, and
  // addPerson leaves out the user.
  for (const person of people) addPerson(store, person, accountsOf([person], accounts)[0]);
  addSupport(store);
  addCustomers(store);
  addCategories(store);
  addNumberLists(store);
  // Lena owns the sample address book and the app key. The lookup is by first name and is not
  // checked, so her row must remain in the list.
  addOrganisation(store, { userId: userId(people.find(({ first }) => first === 'Lena')!) });
  for (const entry of changeLog) store.put('ChangeLogEntry', entry);
  return store;
}

/**
 * Links by the account's userPersonId, not by name. The result follows the order of the accounts,
 * not that of the members.
 */
const accountsOf = (members: readonly PersonData[], accounts: readonly Account[]) =>
  accounts.filter(({ user }) => members.some(({ id }) => id === user.userPersonId));

/** What people show of themselves, unless they change it. */
const visibleDetails = ['realName', 'photo', 'organization', 'email', 'phone1', 'mobile1'];
/**
 * Each name becomes a setting by adding a suffix: 'website' turns into websiteVisibility with
 * 'None', while 'realName' from the list above turns into realNameVisibility with 'Buddies'.
 */
const hiddenDetails = ['website', 'phone2', 'phone3', 'phonePrivate', 'mobile2', 'mobilePrivate', 'fax'];

function addPerson(store: EntityStore, person: PersonData, account: Account | undefined): void {
  const { id, first, last, salutation, extension, department } = person;
  // First initial and the last part of the surname, split at blanks and hyphens: Katharina von
  // Hohenfels-Werdenberg becomes k.werdenberg at the company's domain.
  const email = `${first[0]}.${last.split(/[ -]/).at(-1)}@${domain}`.toLowerCase();
  const chatId = account?.user.userChatId;
  // Contact and user point to each other, here by usersIds and below by the user's personId, so
  // both have to change together.
  const usersIds = account ? [account.user.userId!] : [];
  store.put(
    'Contact',
    Person.of({
      id,
      tenantId,
      companyId,
      locationId,
      usersIds,
      salutation,
      firstName: first,
      lastName: last,
      position: person.position,
      externaldivision: department,
      employee: true,
      personAddress: Address.of({
        id: addressId(person),
        internalNumber: extension,
        phone1: outside(extension),
        mobile1: mobile(person),
        email,
        chatId,
      }),
    }),
  );

  const owned = { personId: id, locationId };
  // The desk phone's account is the extension with an a, the app's the same with a b: Anna has
  // 143a and 143b. That keeps the two phones of one extension apart.
  store.put(
    'Device',
    SipPhone.of({
      ...owned,
      id: phoneId(person),
      name: `Tischtelefon ${first} ${last}`,
      account: `${extension}a`,
      voipDomainId,
    }),
  );
  // Has a target number instead of an account, the same mobile number that the contact shows.
  store.put(
    'Device',
    BridgeDevice.of({
      ...owned,
      id: mobileId(person),
      name: `Mobiltelefon ${first} ${last}`,
      targetNumber: mobile(person),
      voipDomainId,
    }),
  );
  store.put(
    'Device',
    AnsweringMachine.of({
      ...owned,
      id: voiceMailId(person),
      name: `Anrufbeantworter ${first} ${last}`,
      email,
    }),
  );
  const devicesIds = [phoneId(person), mobileId(person), appPhoneId(person)];
  // Taken from the same source as the phone status, so the line really forwards to the number that
  // the status announces. Where there is no such number, the spread below adds nothing and the
  // line has no forwarding.
  const { redirectedToNumber } = stateAtStart(person);
  store.put(
    'Route',
    PersonRoute.of({
      id: routeId(person),
      personId: id,
      companyId,
      groupId: groupId(department),
      name: `${first} ${last}`,
      internalNumber: extension,
      destinations: [outside(extension)],
      plaintextDestinations: outside(extension),
      locationId,
      voipDomainId,
      devicesIds,
      voipRouteRings: [VoipRouteRing.of({ id: routeId(person), devicesIds })],
      ...(redirectedToNumber && {
        nextRouteMsecs: 0,
        nextDestination: redirectedToNumber,
        immediateDestination: redirectedToNumber,
      }),
      answeringMachineId: voiceMailId(person),
    }),
  );
  // From here on everything needs an account: the phone in the app and the user.
  if (!account) return;
  // One who has no phone in the browser is needed as well.
  if (first !== 'Ruth') {
    store.put(
      'Device',
      SipPhone.of({
        ...owned,
        id: appPhoneId(person),
        name: `App ${first} ${last}`,
        account: `${extension}b`,
        appDevice: true,
        voipDomainId,
      }),
    );
  }
  // The group is named here and the user is named in the group's usersIds; both follow from the
  // department. Whether a second factor is required comes from the account, so the stored user
  // agrees with what the login demands.
  store.put(
    'User',
    User.of({
      id: account.user.userId,
      loginName: account.user.userName,
      personId: id,
      companyId,
      tenantId,
      chatName: chatId,
      approved: true,
      requireMultiFactorAuthentication: account.secondFactors.length > 0,
      groupsIds: [groupId(department)],
      rolesIds: [roleIds[person.role]],
      settings: Settings.of({
        chatBuddyListType: 'CompanyByGroups',
        routeBuddyListType: 'CompanyByGroups',
        pushChatStatus: 'Away',
        voipForwardBackOnIdleMsec: 20_000,
        chatBuddyListVisibilityType: 'Company',
        ...Object.fromEntries(visibleDetails.map((name) => [`${name}Visibility`, 'Buddies'])),
        ...Object.fromEntries(hiddenDetails.map((name) => [`${name}Visibility`, 'None'])),
        addressVisibity: 'None',
        uiMode: account.user.userUiMode ? 'ToggleSimple' : 'Default',
      }),
    }),
  );
}

/** The team that callers reach under one number. */
function addSupport(store: EntityStore): void {
  // The team names the line in routesIds and the line names the team in teamsIds. People and desk
  // phones both come from the agents, so the two lists cover the same staff.
  store.put(
    'Team',
    Team.of({
      id: supportTeamId,
      companyId,
      name: 'Störungsannahme',
      voipTeam: true,
      personsIds: agents.map(({ id }) => id),
      devicesIds: agents.map(phoneId),
      routesIds: [supportLineId],
    }),
  );
  // The internal number 200 is also the ending of the outside number, +49 221 4710-200, which lies
  // within the company's number block of 100 to 299.
  store.put(
    'Route',
    GroupRoute.of({
      id: supportLineId,
      companyId,
      groupId: groupId('Kundendienst'),
      name: 'Störungsannahme',
      routeType: 'Queue',
      internalNumber: '200',
      destinations: [outside('200')],
      plaintextDestinations: outside('200'),
      teamsIds: [supportTeamId],
      voipRouteRings: [VoipRouteRing.of({ id: 82, name: 'Alle, die da sind', teamsIds: [supportTeamId] })],
    }),
  );
}

function addCustomers(store: EntityStore): void {
  // Shared by both customers. The address book it names is only put into the store afterwards, by
  // addOrganisation.
  const customer = { tenantId, addressBookId, customerRelation: 'Current' } as const;
  store.put(
    'Contact',
    Company.of({
      ...customer,
      id: 91,
      name: 'Großmann & Söhne',
      categoriesIds: [902],
      campaignId: 1061,
      billingAddress: Address.of({ id: 91, phone1: '+49 231 55010', location: 'Dortmund', country: 'DE' }),
    }),
  );
  // Works for the customer, not for the sample company: companyId is 91, the entry above, and the
  // phone number is an extension of that company's number.
  store.put(
    'Contact',
    Person.of({
      ...customer,
      id: 92,
      companyId: 91,
      firstName: 'Anna',
      lastName: 'Weidenfeller',
      personAddress: Address.of({ id: 92, phone1: '+49 231 55010-12' }),
    }),
  );
}
