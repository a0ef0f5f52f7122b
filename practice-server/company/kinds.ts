import { type AddressBook, AddressBookRow } from '#api/messages/address-books';
import {
  type AutoconfigDevice,
  AutoconfigDeviceDetails,
  AutoconfigDeviceRow,
} from '#api/messages/autoconfig-devices';
import type { CallCenterConfig } from '#api/messages/call-statistics';
import { type ChangeLogEntry, ChangeLogEntryRequest } from '#api/messages/client-updates';
import type { Person } from '#api/messages/contacts';
import { DeviceDetails, DeviceRequest, DeviceRow } from '#api/messages/device-administration';
import type { Device } from '#api/messages/devices';
import { DocumentRow } from '#api/messages/documents';
import {
  type Bank,
  BankAccount,
  BankAccountDetails,
  CampaignRow,
  type Category,
  CategoryRequest,
} from '#api/messages/master-data';
import { DialplanDetails, NumberBlockDetails, NumberBlockRow } from '#api/messages/numbers';
import {
  DeviceIdsOfPersonId,
  type Holiday,
  HolidayCollectionRow,
  HolidayRequest,
  type Team,
  TeamDetails,
  TeamRow,
} from '#api/messages/organisation';
import type { OutgoingFaxMessage, OutgoingFaxMessageRequest } from '#api/messages/outgoing-faxes';
import { RoleDetails, type UserRight } from '#api/messages/roles';
import { RouteDetails, RouteRequest, RouteRow } from '#api/messages/route-administration';
import { type PersonRoute, Route } from '#api/messages/routes';
import {
  type UserAppKey,
  UserAppKeyDetails,
  UserAppKeyRequest,
  UserAppKeyRow,
} from '#api/messages/user-security';
import { type User, UserRow } from '#api/messages/users';
import {
  PersonalIvrConfigurationSoundFile,
  PersonalIvrConfigurationSoundFileDetails,
} from '#api/messages/voice-menus';
import { type VoipCall, VoipCallRow } from '#api/messages/voip-calls';
import { VoipDomainDetails, VoipDomainRow } from '#api/messages/voip-domains';
import { compareVersions } from '#foundation/format/versions';
import { matchesFields } from '../entities/filter';
import type { EntityKind } from '../entities/kinds';
import type { Entity, EntityStore } from '../entities/store';
import { wordsIn } from '../entities/words';
import { additionsToContact, additionsToPhone } from './additions';
import { matchesCallRecord, partiesOf } from './call-record-filter';
import { validateCategory } from './categories';
import {
  addAccounts,
  addKeys,
  completePhone,
  keysOf,
  matchesPhone,
  phoneButtons,
  phoneModels,
  provisioningOf,
} from './desk-phones';
import { describeFile } from './documents';
import { is, matchesContact, matchesLocation, matchesTeam, matchesUser } from './filters';
import { companyId, tenantId } from './ids';
import { describeRights } from './rights';
import { userView } from './user-view';

const linesOfDevices = new WeakMap<EntityStore, Map<number, number[]>>();

/** Found once for all devices, until a line changes. */
function routesOf({ id }: Device, store: EntityStore): readonly number[] {
  let lines = linesOfDevices.get(store);
  if (!lines) {
    lines = new Map();
    for (const route of store.all('Route') as Route[])
      for (const deviceId of route.devicesIds ?? [])
        lines.set(deviceId, [...(lines.get(deviceId) ?? []), route.id]);
    linesOfDevices.set(store, lines);
    const stop = store.onChange.on(({ kind }) => {
      if (kind !== 'Route') return;
      linesOfDevices.delete(store);
      stop();
    });
  }
  return lines.get(id) ?? [];
}

/** Every member can take part with whatever rings. */
const bookable = ({ personsIds }: Team, store: EntityStore) =>
  (personsIds ?? []).map((personId = 0) => {
    const devices = (store.all('Device') as Device[]).filter(
      (device) => device.personId === personId && device.getClassName() !== 'AnsweringMachine',
    );
    return DeviceIdsOfPersonId.of({ personId, deviceIds: devices.map(({ id }) => id) });
  });
/** Whom an address book belongs to. */
function ownerOf(book: Entity, store: EntityStore): object {
  const user = store.get('User', (book as AddressBook).userId) as User | undefined;
  return { person: store.get('Contact', user?.personId) };
}

/** Lists show all classes of a kind, or one. */
const isOfMode = (entity: Entity, mode: string | undefined) =>
  !mode || mode === 'All' || entity.getClassName().startsWith(mode);

const isOfPerson = (route: Entity, personId: number) =>
  !personId || (route as unknown as PersonRoute).personId === personId;

/** Those that a group may change, and those that its lines ring. */
const isOfGroups = (device: Device, groupIds: readonly number[] | undefined, store: EntityStore) =>
  !groupIds?.length ||
  groupIds.includes(device.accessGroupId) ||
  routesOf(device, store).some((id) => groupIds.includes((store.get('Route', id) as Route).groupId));

/** A line or device that has said nothing is off. */
const isInState = (
  { id }: Entity,
  wanted: readonly string[] | undefined,
  kind: 'RoutePhoneStatus' | 'DevicePhoneStatus',
  store: EntityStore,
) => {
  if (!wanted?.length) return true;
  const { routeStatus, status = routeStatus } = (store.get(kind, id) ?? {}) as Readonly<
    Record<string, string>
  >;
  return wanted.includes(status ?? 'Offline');
};

/** Callers could only mean one of two lines. */
function validateNumbers(
  { id, internalNumber, destinations = [] }: Route,
  store: EntityStore,
  language: string | undefined,
) {
  const others = (store.all('Route') as Route[]).filter((other) => other.id !== id);
  const isTaken = (number: string | undefined) =>
    !!number &&
    others.some((other) => [other.internalNumber, ...(other.destinations ?? [])].includes(number));
  const message = wordsIn(language)(
    'Diese Nummer hat schon eine andere Leitung.',
    'Another line has this number.',
  );
  return {
    ...(isTaken(internalNumber) && { 'route.internalNumber': message }),
    ...(destinations.some(isTaken) && { 'route.plaintextDestinations': message }),
  };
}

/** Whoever changes a line writes its numbers one below the other, and whom it rings one after the other. */
function completeRoute(route: Route): void {
  const { plaintextDestinations = '', voipRouteRings: rings = [] } = route;
  route.destinations = plaintextDestinations.split(/\s*\n\s*/).filter((number) => !!number);
  route.devicesIds = [
    ...new Set(rings.flatMap(({ devicesIds = [] }) => devicesIds.flatMap((id) => id ?? []))),
  ];
  route.teamsIds = [...new Set(rings.flatMap(({ teamsIds = [] }) => teamsIds.flatMap((id) => id ?? [])))];
}

/** What is heard stands beside the rest of an announcement in its form. */
const soundOf = ({ mimeDocuments, soundFileId }: PersonalIvrConfigurationSoundFileDetails) => ({
  mimeDocuments,
  soundFileId: soundFileId ?? 0,
});

/** Kinds that are shown as they are stored, each at its own name. */
function plain(folder: string, ...names: readonly string[]): EntityKind[] {
  return names.map((name) => ({ name, path: `${folder}/${name[0]!.toLowerCase()}${name.slice(1)}` }));
}

const administered = (folder: string, ...names: readonly string[]): EntityKind[] =>
  plain(folder, ...names).map((kind) => ({ ...kind, administered: true }));

/** There is one company here. */
const ofAllUsers: readonly UserRight[] = ['WriteAllUsers', 'WriteTenantUsers', 'WriteOwnCompanyUsers'];

/** Everything that the company keeps, and where clients find it. */
export const kinds: readonly EntityKind[] = [
  {
    name: 'Contact',
    path: '/access/contact',
    members: ['Person', 'Company'],
    changedWith: ['WriteOwnCompany'],
    createdWith: ['WriteOwnCompany'],
    isReadOnly: (contact, { login }) =>
      login?.account.role !== 'admin' &&
      ![contact.id, (contact as Person).companyId].includes(login?.account.user.userCompanyId),
    matches: matchesContact,
    additions: additionsToContact,
  },
  {
    name: 'CallCenterConfig',
    path: '/voip/callCenterConfig',
    changedWith: ['AdminOwnCallCenterConfig'],
    createdWith: ['AdminOwnCallCenterConfig'],
    isReadOnly: (config, { login }) =>
      login?.account.role !== 'admin' && (config as CallCenterConfig).ownerId !== login?.account.user.userId,
    complete(config, _store, { login }) {
      (config as CallCenterConfig).ownerId ||= login?.account.user.userId ?? 0;
    },
    matches: (entity, _request, _store, { login }) => {
      const { global, groupsIds, ownerId } = entity as CallCenterConfig;
      const { role, user } = login?.account ?? {};
      const isMember = user?.userMemberGroupIds?.some((id) => groupsIds?.includes(id));
      return global || role === 'admin' || isMember || ownerId === user?.userId;
    },
  },
  {
    name: 'User',
    path: '/access/user',
    administered: true,
    uniqueBy: ['loginName'],
    changedWith: [...ofAllUsers, 'WriteGroupUsers'],
    createdWith: ['CreateUsers'],
    isReadOnly(user, { login }) {
      const { role, user: asker } = login?.account ?? {};
      if (role === 'admin' || ofAllUsers.some((right) => asker?.userRights?.includes(right))) return false;
      return !(user as User).groupsIds?.some((id) => id && asker?.userMemberGroupIds?.includes(id));
    },
    matches: matchesUser,
    main: userView,
    row: {
      type: UserRow,
      field: 'user',
      add: (user) => {
        const { chatName: chatId, requireMultiFactorAuthentication: mfaActive } = user as User;
        return { chatId, mfaActive };
      },
    },
  },
  {
    name: 'UserAppKey',
    path: '/access/userAppKey',
    uniqueBy: ['userId', 'name'],
    row: { type: UserAppKeyRow, field: 'userAppKey' },
    details: { type: UserAppKeyDetails, field: 'userAppKey' },
    matches: (key, request) =>
      !(request instanceof UserAppKeyRequest && request.userId) ||
      (key as UserAppKey).userId === request.userId,
  },
  {
    name: 'Role',
    path: '/access/role',
    administered: true,
    uniqueBy: ['tenantId', 'companyId', 'name'],
    details: {
      type: RoleDetails,
      field: 'role',
      add: (_role, _store, { language }) => describeRights(language),
    },
  },
  {
    name: 'Team',
    path: '/access/team',
    matches: matchesTeam,
    row: { type: TeamRow, field: 'team' },
    details: {
      type: TeamDetails,
      field: 'team',
      add: (team, store) => ({ bookableDevices: bookable(team as Team, store) }),
    },
  },
  {
    name: 'BankAccount',
    path: '/access/bankAccount',
    administered: true,
    details: {
      type: BankAccountDetails,
      field: 'bankAccount',
      save(shown, store) {
        const { bankAccount, selectBank, bankId } = shown as BankAccountDetails;
        const bank = selectBank && (store.get('Bank', bankId) as Bank | undefined);
        if (!bank) return;
        const { name: bankName, bankCode, swift } = bank;
        store.put('BankAccount', BankAccount.of({ ...bankAccount, bankName, bankCode, swift }));
      },
    },
  },
  {
    name: 'AddressBook',
    path: '/crm/addressBook',
    changedWith: ['AdminOwnAddressBooks'],
    createdWith: ['AdminOwnAddressBooks', 'CreatePublicAddressBooks'],
    isReadOnly(book, { login }) {
      const { priv, userId } = book as AddressBook;
      return (priv || login?.account.role !== 'admin') && userId !== login?.account.user.userId;
    },
    row: { type: AddressBookRow, field: 'addressBook', add: ownerOf },
  },
  {
    name: 'Campaign',
    path: '/crm/campaign',
    administered: true,
    row: { type: CampaignRow, field: 'campaign' },
  },
  {
    name: 'Document',
    path: '/data/document',
    row: { type: DocumentRow, field: 'document', add: describeFile },
  },
  {
    name: 'HolidayCollection',
    path: '/billing/holidayCollection',
    administered: true,
    row: { type: HolidayCollectionRow, field: 'holidayCollection' },
  },

  {
    name: 'Device',
    path: '/voip/device',
    managedWith: {
      BridgeDevice: 'AdminBridgeDevice',
      ConferenceRoom: 'AdminConferenceDevice',
      ScriptDevice: 'AdminScriptDevice',
      SipClient: 'AdminSipClient',
    },
    members: [
      'SipPhone',
      'BridgeDevice',
      'AnsweringMachine',
      'ConferenceRoom',
      'Fax',
      'ScriptDevice',
      'SipClient',
    ],
    row: {
      type: DeviceRow,
      field: 'device',
      add: (device, store) => ({
        routesIds: routesOf(device as Device, store),
        teamsIds: (device as Device).teamsIds,
      }),
    },
    details: {
      type: DeviceDetails,
      field: 'device',
      add: (device, store) => ({
        routeIds: routesOf(device as Device, store),
        enableAppAccounts: true,
      }),
    },
    matches(device, request, store) {
      if (!(request instanceof DeviceRequest)) return matchesFields(device, request);
      // A device has a flag of that name.
      const { groupIds, ...fields } = request;
      const routeIds = routesOf(device as Device, store);
      return (
        matchesFields(device, fields) &&
        isOfGroups(device as Device, groupIds, store) &&
        isOfMode(device, request.mode) &&
        isInState(device, request.deviceStatus, 'DevicePhoneStatus', store) &&
        is(request.hasRoutes, routeIds.length > 0) &&
        (!request.routeId || routeIds.includes(request.routeId))
      );
    },
  },
  {
    name: 'Route',
    path: '/voip/route',
    changedWith: ['AdminVoipRouteSettings'],
    members: ['PersonRoute', 'GroupRoute', 'OutgoingRoute'],
    row: {
      type: RouteRow,
      field: 'route',
      add: (route) => ({
        formattedNumbers: [(route as Route).internalNumber, ...((route as Route).destinations ?? [])],
      }),
    },
    details: {
      type: RouteDetails,
      field: 'route',
      add: (route, store) => ({
        deviceTypes: new Map(phoneModels.map((model) => [model, model])),
        pcapDumpEnabled: !!store.get('RecordedRoute', route.id),
      }),
      save: (shown, store) => {
        const { route, addSipPhoneForAutoconfigDeviceIds, pcapDumpEnabled } = shown as RouteDetails;
        const id = route?.id ?? 0;
        addAccounts(store, addSipPhoneForAutoconfigDeviceIds, [id]);
        if (pcapDumpEnabled) store.put('RecordedRoute', Route.of({ id }));
        else store.remove('RecordedRoute', id);
      },
    },
    orders: { destinationsSort: 'formattedNumbers' },
    complete: (route) => completeRoute(route as Route),
    validate: (route, store, { language }) => validateNumbers(route as Route, store, language),
    matches: (route, request, store) =>
      matchesFields(route, request) &&
      (!(request instanceof RouteRequest) ||
        (isOfMode(route, request.mode) &&
          isInState(route, request.routeStatus, 'RoutePhoneStatus', store) &&
          isOfPerson(route, request.routesByPersonId))),
  },
  {
    name: 'AutoconfigDevice',
    path: '/voip/autoconfigDevice',
    createdWith: ['CreateVoipAutoconfigDevices'],
    uniqueBy: ['macaddress'],
    complete: (phone) => completePhone(phone as AutoconfigDevice),
    additions: additionsToPhone,
    matches: matchesPhone,
    row: {
      type: AutoconfigDeviceRow,
      field: 'autoconfigDevice',
      add: (phone) => ({ ...provisioningOf(phone as AutoconfigDevice), companyId }),
    },
    details: {
      type: AutoconfigDeviceDetails,
      field: 'autoconfigDevice',
      add: (phone, store, { mayChange, language }) => ({
        ...provisioningOf(phone as AutoconfigDevice),
        deviceTypes: new Map(phoneModels.map((model) => [model, model])),
        buttons: mayChange ? phoneButtons(language) : [],
        numberOfButtonConfigurations: keysOf(store, phone.id).length,
      }),
      save: (shown, store) => {
        const { autoconfigDevice, addSipPhoneForRouteIds } = shown as AutoconfigDeviceDetails;
        addAccounts(store, [autoconfigDevice?.id], addSipPhoneForRouteIds);
        if (autoconfigDevice && !keysOf(store, autoconfigDevice.id).length)
          addKeys(store, autoconfigDevice.id);
      },
    },
  },
  {
    name: 'VoipDomain',
    path: '/voip/voipDomain',
    administered: true,
    row: { type: VoipDomainRow, field: 'voipDomain' },
    details: {
      type: VoipDomainDetails,
      field: 'voipDomain',
      add: () => ({
        tenantId,
        globalRetainCallRecordingDays: 90,
        globalRetainVoipCallDays: 365,
        defaultReworkingExtensionSec: 30,
        callRecordingCleanerEnabled: true,
        voipCallCleanerEnabled: true,
        voiceBoxMessageCleanerEnabled: true,
      }),
    },
  },
  {
    name: 'NumberBlock',
    path: '/voip/numberBlock',
    administered: true,
    row: { type: NumberBlockRow, field: 'numberBlock' },
    details: { type: NumberBlockDetails, field: 'numberBlock' },
  },
  {
    name: 'Dialplan',
    path: '/voip/dialplan',
    administered: true,
    uniqueBy: ['companyId', 'name'],
    details: { type: DialplanDetails, field: 'dialplan' },
  },
  { name: 'VoipCall', path: '/voip/call' },
  {
    name: 'VoipCall',
    path: '/voip/voipCall',
    matches: matchesCallRecord,
    row: {
      type: VoipCallRow,
      field: 'voipCall',
      add: (call) => partiesOf(call as VoipCall),
    },
  },
  {
    name: 'ChangeLogEntry',
    path: '/misc/changeLogEntry',
    matches: (entry, request) =>
      !(request instanceof ChangeLogEntryRequest) || matchesChange(entry as ChangeLogEntry, request),
  },
  { name: 'Location', path: '/access/location', matches: matchesLocation },
  {
    name: 'Group',
    path: '/access/group',
    uniqueBy: ['tenantId', 'companyId', 'name'],
    changedWith: ['AdminCompanyGroups'],
    createdWith: ['AdminCompanyGroups'],
  },
  ...administered('/access', 'Tenant', 'Division', 'Bank'),
  {
    name: 'Holiday',
    path: '/billing/holiday',
    administered: true,
    uniqueBy: ['holidayCollectionId', 'date'],
    matches: (holiday, request) =>
      !(request instanceof HolidayRequest && request.holidayCollectionId) ||
      (holiday as Holiday).holidayCollectionId === request.holidayCollectionId,
  },
  ...administered('/meta', 'LiveCallStats'),
  ...administered('/billing', 'BillingType', 'Tariff'),
  {
    name: 'Category',
    path: '/crm/category',
    matches: (category, request) =>
      !(request instanceof CategoryRequest) || request.showHidden || !(category as Category).hidden,
    validate: (category, store) => validateCategory(category as Category, store),
  },
  ...plain('/voip', 'AutomaticCallbackRequest', 'ButtonConfiguration'),
  {
    name: 'NumberList',
    path: '/voip/numberList',
    administered: true,
    orders: { numbersSort: 'plaintextNumbers' },
  },
  ...administered('/voip', 'CallPositionGroup', 'ConferenceRoomProfile', 'DialplanEntry'),
  {
    name: 'OutgoingFaxMessage',
    path: '/voip/outgoingFaxMessage',
    matches: (entity, request, _store, { login }) => {
      const fax = entity as OutgoingFaxMessage;
      const isMine = fax.personId === login?.account.user.userPersonId;
      const onlyMine = (request as OutgoingFaxMessageRequest).directionType === 'Mine';
      return (isMine || !onlyMine) && matchesFields({ ...fax, listType: stateOfFax(fax) }, request);
    },
  },
  {
    name: 'PersonalIvrConfigurationSoundFile',
    path: '/voip/personalIvrConfigurationSoundFile',
    details: {
      type: PersonalIvrConfigurationSoundFileDetails,
      field: 'personalIvrConfigurationSoundFile',
      add: (sound) => soundOf(sound as PersonalIvrConfigurationSoundFileDetails),
      save(shown, store) {
        const details = shown as PersonalIvrConfigurationSoundFileDetails;
        const sound = { ...details.personalIvrConfigurationSoundFile, ...soundOf(details) };
        store.put('PersonalIvrConfigurationSoundFile', PersonalIvrConfigurationSoundFile.of(sound));
      },
    },
  },
  ...administered('/voip', 'CallPositionAnnouncement', 'PositionAnnouncementSoundFile'),
  ...plain('/voip', 'PersonalIvrConfiguration', 'ScriptTemplate', 'SoundFile', 'TimedSoundFile'),
];

function stateOfFax({ error, errorMsg, processed, sending }: OutgoingFaxMessage): string {
  if (error) return 'Error';
  if (processed) return errorMsg ? 'Warn' : 'Success';
  return sending ? 'Sending' : 'Unprocessed';
}

function matchesChange(entry: ChangeLogEntry, request: ChangeLogEntryRequest): boolean {
  const { supportsClientVersion: version, negateSupportsClientVersion, scope } = request;
  const has = !version || !entry.frontendVersion || compareVersions(version, entry.frontendVersion) >= 0;
  return has !== negateSupportsClientVersion && (!scope?.length || scope.includes(entry.scope));
}
