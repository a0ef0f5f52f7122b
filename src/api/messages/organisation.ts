import {
  bool,
  contents,
  date,
  entities,
  enumeration,
  Int64,
  id,
  int32,
  int64,
  list,
  type MemberOf,
  Message,
  map,
  one,
  Text,
  text,
  unordered,
} from '../codec/fields';
import { Address, CallJournalSettings, Company, Person, Tenant } from './contacts';
import { StatusRouteSettings } from './routes';

export type ChangeScope = MemberOf<typeof ChangeScope>;
export const ChangeScope = enumeration('ChangeScope', [
  'General',
  'ApiV1',
  'ApiV2',
  'FrontendV1',
  'FrontendV2',
  'FrontendV2ElectronOnly',
  'FrontendV2BrowserOnly',
  'iOSApp',
  'AndroidApp',
  'iOSAndroidApp',
]);

export class AccessControlAccessRight extends Message {
  static override className = 'AccessControlAccessRight';
  static override wireOrder = [5, 2, 6, 7, 3, 4];

  groupDetachedId = int64('groupDetachedId', 2);
  rightMask = int32('rightMask', 3);
  userDetachedId = int64('userDetachedId', 4);
  deny = bool('deny', 5);
  everyone = bool('everyone', 6);
  rightRead = bool('rightRead', 7);
}

export class AccessControl extends Message {
  static override className = 'AccessControl';
  static override wireOrder = [4, 2, 3];

  id = int64('id', 2);
  accessRights = list(AccessControlAccessRight, 'accessRights', 3);
  effectiveAccessRights = list(AccessControlAccessRight, 'effectiveAccessRights', 4);
}

export class AddressBook extends Message {
  static override className = 'AddressBook';

  id = int64('id', 2);
  userId = int64('userId', 3);
  name = text('name', 4);
  description = text('description', 5);
  priv = bool('priv', 6);
  accessControl = one(AccessControl, 'accessControl', 7);
  contactNumberPrefix = text('contactNumberPrefix', 8);
}

export class AddressBookRow extends Message {
  static override className = 'AddressBookRow';

  addressBook = one(AddressBook, 'addressBook', 2);
  person = one(Person, 'person', 3);
  company = one(Company, 'company', 4);
  tenant = one(Tenant, 'tenant', 5);
  serializedId = id('serializedId', 6);

  get id() {
    return this.serializedId;
  }
}

export class AddressBookRequest extends Message {
  static override className = 'AddressBookRequest';

  tenantId = int64('tenantId', 2);
  companyId = int64('companyId', 3);
  personId = int64('personId', 4);
  priv = bool('priv', 5);
}

export class Group extends Message {
  static override className = 'Group';

  id = int64('id', 2);
  tenantId = int64('tenantId', 3);
  companyId = int64('companyId', 4);
  name = text('name', 5);
  description = text('description', 6);
  usersIds = unordered(Int64, 'usersIds', 7);
  callJournalReferenceOptions = text('callJournalReferenceOptions', 8);
  callJournalSettings = list(CallJournalSettings, 'cjs', 9);
  everyoneCanJoin = bool('everyoneCanJoin', 10);
  instantMessagingGroup = bool('instantMessagingGroup', 11);
}

export class Location extends Message {
  static override className = 'Location';
  static override wireOrder = [3, 4, 5, 2, 6];

  id = int64('id', 2);
  companyId = int64('companyId', 3);
  name = text('name', 4);
  closed = bool('closed', 5);
  locationAddress = one(Address, 'locationAddress', 6);
}

export class Division extends Message {
  static override className = 'Division';
  static override wireOrder = [5, 4, 6, 3, 2];

  id = int64('id', 2);
  tenantId = int64('tenantId', 3);
  name_i18n = map(Text, 'name_i18n', 4);
  description_i18n = map(Text, 'description_i18n', 5);
  teamId = int64('teamId', 6);
}

export class DivisionRequest extends Message {
  static override className = 'DivisionRequest';
  static override tag = { di: 'DivisionRequest' };

  divisionId = int64('divisionId', 2);
}

export class Bank extends Message {
  static override className = 'Bank';
  static override wireOrder = [4, 3, 2, 5];

  id = int64('id', 2);
  name = text('name', 3);
  bankCode = text('bankCode', 4);
  swift = text('swift', 5);
}

export class AccessStatus extends Message {
  static override className = 'AccessStatus';
  static override wireOrder = [8, 4, 3, 2, 6, 5, 7];

  id = int64('id', 2);
  personId = int64('personId', 3);
  name = text('name', 4);
  message = text('message', 5);
  dnd = bool('dnd', 6);
  busyWhileTalking = bool('busyWhileTalking', 7);
  statusRouteSettings = list(StatusRouteSettings, 'statusRouteSettings', 8);
}

export class AuthProviderConfiguration extends Message {
  static override className = 'AuthProviderConfiguration';
  static override wireOrder = [5, 8, 3, 2, 6, 7, 4];

  id = int64('id', 2);
  name = text('name', 3);
  providerName = text('providerName', 4);
  companyId = int64('companyId', 5);
  skipMultiFactor = bool('skipMultiFactor', 6);
  openWithNativeBrowser = bool('openWithNativeBrowser', 8);
  customStringFields = map(Text, 'customStringFields', 7);
}

export class Holiday extends Message {
  static override className = 'Holiday';
  static override wireOrder = [4, 5, 3, 2];

  id = int64('id', 2);
  name = text('name', 3);
  date = date('date', 4);
  holidayCollectionId = int64('holidayCollectionId', 5);
}

export class HolidayCollection extends Message {
  static override className = 'HolidayCollection';
  static override wireOrder = [5, 4, 6, 3, 2];

  id = int64('id', 2);
  name = text('name', 3);
  parentCollectionsIds = unordered(Int64, 'parentCollectionsIds', 4);
  companyId = int64('companyId', 5);
  globalDefault = bool('globalDefault', 6);
}

export class HolidayCollectionRow extends Message {
  static override className = 'HolidayCollectionRow';
  static override wireOrder = [4, 2, 3];

  holidayCollection = one(HolidayCollection, 'holidayCollection', 2);
  tenant = one(Tenant, 'tenant', 3);
  serializedId = id('serializedId', 4);

  get id() {
    return this.serializedId;
  }
}

export class HolidayCollectionRequest extends Message {
  static override className = 'HolidayCollectionRequest';
  static override tag = { ho: 'HolidayCollectionRequest' };

  holidayCollectionId = int64('holidayCollectionId', 2);
}

export class HolidayRequest extends Message {
  static override className = 'HolidayRequest';
  static override tag = { ho: 'HolidayRequest' };
  static override wireOrder = [3, 2];

  holidayId = int64('holidayId', 2);
  holidayCollectionId = int64('holidayCollectionId', 3);
}

export class ChangeLogEntry extends Message {
  static override className = 'ChangeLogEntry';
  static override wireOrder = [3, 5, 6, 2, 7, 4];

  id = text('id', 2);
  date = date('date', 3);
  titles_i18n = map(Text, 'titles_i18n', 4);
  descriptions_i18n = map(Text, 'descriptions_i18n', 5);
  scope = one(ChangeScope, 'scope', 6, 'General');
  frontendVersion = text('frontendVersion', 7);
}

export class ChangeLogEntryRequest extends Message {
  static override className = 'ChangeLogEntryRequest';
  static override tag = { ch: 'ChangeLogEntryRequest' };
  static override wireOrder = [4, 3, 2];

  supportsClientVersion = text('supportsClientVersion', 2);
  negateSupportsClientVersion = bool('negateSupportsClientVersion', 3);
  scope = list(ChangeScope, 'scope', 4);
}

contents({
  860: AddressBookRequest,
  861: DivisionRequest,
  862: HolidayCollectionRequest,
  863: HolidayRequest,
  864: ChangeLogEntryRequest,
});

entities({
  885: AddressBookRow,
  886: Group,
  887: Location,
  888: Division,
  889: Bank,
  890: AccessStatus,
  891: AuthProviderConfiguration,
  892: Holiday,
  893: HolidayCollectionRow,
  894: ChangeLogEntry,
});
