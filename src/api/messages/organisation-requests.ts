import {
  bool,
  contents,
  date,
  entities,
  enumeration,
  family,
  Int64,
  id,
  int32,
  int64,
  list,
  type MemberOf,
  Message,
  map,
  mapByNumber,
  one,
  optionalBool,
  optionalInt64,
  Text,
  text,
  unordered,
} from '../codec/fields';
import { Tenant } from './contacts';
import { EntityDisplay } from './data-access';
import { UserRight } from './users';

export type AddressBookAction = MemberOf<typeof AddressBookAction>;
export const AddressBookAction = enumeration('AddressBookAction', [
  'Info',
  'DeleteContacts',
  'DeleteContactsInfo',
]);

export type CompanyListType = MemberOf<typeof CompanyListType>;
export const CompanyListType = enumeration('CompanyListType', [
  'All',
  'HasUser',
  'HasVoipDomain',
  'Households',
  'Mine',
  'NotInAddressbook',
]);

export type ContactType = MemberOf<typeof ContactType>;
export const ContactType = enumeration('ContactType', ['Person', 'Company']);

export type DummyEnum = MemberOf<typeof DummyEnum>;
export const DummyEnum = enumeration('DummyEnum', ['None', 'Value1', 'Value2']);

export type PersonListType = MemberOf<typeof PersonListType>;
export const PersonListType = enumeration('PersonListType', [
  'All',
  'Users',
  'ApprovedUsers',
  'UnapprovedUsers',
  'Employees',
  'HasVoipDomain',
  'HasPersonRoute',
  'NextBirthdays',
  'NotInAddressbook',
]);

export type ContactRequestMode = MemberOf<typeof ContactRequestMode>;
export const ContactRequestMode = enumeration('ContactRequestMode', ['Company', 'Person', 'Both']);

export class AddressBookActionRequest extends Message {
  static override className = 'AddressBookActionRequest';

  addressBookId = int64('addressBookId', 2);
  action = one(AddressBookAction, 'action', 3);
  deleteOlderThan = int64('deleteOlderThan', 4);
}

export class AddressBookDeleteInfoResponse extends Message {
  static override className = 'AddressBookDeleteInfoResponse';

  companies = int32('companies', 2);
  persons = int32('persons', 3);
}

export class AddressBookDeleteProgress extends Message {
  static override className = 'AddressBookDeleteProgress';

  personCount = int32('pc', 2);
  personsDeletedCount = int32('pcd', 3);
  personsCompletionEstimationDate = date('pced', 4);
  companyCount = int32('cc', 5);
  companiesDeletedCount = int32('cdc', 6);
  companiesCompletionEstimationDate = date('cced', 7);
  completionPercentage = int32('cp', 8);
  deleteOlderThan = date('dot', 9);
  finishedDate = date('fd', 10);
  startDate = date('sd', 11);
  error = bool('err', 12);
  errorMsg = text('errM', 13);
  userId = int64('uId', 14);
}

export class AddressBookImportProgress extends Message {
  static override className = 'AddressBookImportProgress';

  startDate = date('startDate', 2);
  finishedDate = date('finishedDate', 3);
  companiesImportedCount = int32('companiesImportedCount', 4);
  personsImportedCount = int32('personsImportedCount', 5);
  nightly = bool('nightly', 6);
  userId = int64('userId', 7);
}

export class AddressBookInfoResponse extends Message {
  static override className = 'AddressBookInfoResponse';

  deleteProgress = one(AddressBookDeleteProgress, 'dp', 2);
  deleteScheduledOrRunning = bool('dsr', 3);
  importProgress = one(AddressBookImportProgress, 'ip', 4);
  importScheduledOrRunning = bool('isr', 5);
  referenced = list(EntityDisplay, 'ed', 6);
}

export class DummyContact extends Message {
  static override className = 'DummyContact';

  id = int64('id', 4);
}

export class DummyPerson extends DummyContact {
  static override className = 'DummyPerson';
  static override wireOrder = [2, 3, 5, 4];

  firstName = text('firstName', 2);
  lastName = text('lastName', 3);
  dummyEnum = one(DummyEnum, 'dummyEnum', 4);
  dummyMap = map(Text, 'dummyMap', 5);
}

export class DummyCompany extends DummyContact {
  static override className = 'DummyCompany';

  companyName = text('companyName', 2);
  innerContact = one(DummyPerson, 'innerContact', 3);
}

export class ListQuery extends Message {
  static override className = 'ListQuery';

  page = int32('page', 2);
  pageSize = int32('pageSize', 3);
  searchQuery = text('searchQuery', 4);
  contactType = one(ContactType, 'contactType', 5);
  fakeWaitMsecs = int64('fakeWaitMsecs', 6);
}

export class ListResponse extends Message {
  static override className = 'ListResponse';

  page = int32('page', 2);
  pageNum = int32('pageNum', 3);
  fullListSize = int32('fullListSize', 4);
  comment = text('comment', 5);
}

export class BankAccount extends Message {
  static override className = 'BankAccount';
  static override wireOrder = [6, 3, 8, 4, 7, 2, 5, 9];

  id = int64('id', 2);
  companyId = int64('companyId', 3);
  name = text('name', 4);
  accountNumber = text('accountNumber', 5);
  bankCode = text('bankCode', 6);
  bankName = text('bankName', 7);
  iban = text('iban', 8);
  swift = text('swift', 9);
}

export class BankAccountDetails extends Message {
  static override className = 'BankAccountDetails';
  static override wireOrder = [2, 4, 5, 3, 6];

  bankAccount = one(BankAccount, 'bankAccount', 2);
  selectBank = bool('selectBank', 3);
  bankId = optionalInt64('bankId', 4);
  ignoreValidationErrors = bool('ignoreValidationErrors', 5);
  serializedId = id('serializedId', 6);

  get id() {
    return this.serializedId;
  }
}

export class BankAccountRequest extends Message {
  static override className = 'BankAccountRequest';
  static override wireOrder = [4, 3, 2, 6, 5];

  bankAccountId = int64('bankAccountId', 2);
  companyId = int64('companyId', 3);
  bankCode = text('bankCode', 4);
  swift = text('swift', 5);
  bankName = text('bankName', 6);
}

export class ContactRequest extends Message {
  static override className = 'ContactRequest';
  static override tag = { dr: 'Contact' };

  mode = one(ContactRequestMode, 'mode', 2);
  addressBookId = int64('aId', 3);
  tenantId = int64('tId', 4);
  companyIds = list(Int64, 'cIds', 5);
  personIds = list(Int64, 'pIds', 6);
  employee = bool('emp', 7);
  superordinateCompanyId = int64('supId', 8);
  hasChatUser = bool('hcu', 9);
  excludePersonIds = list(Int64, 'epIds', 10);
  excludeCompanyIds = list(Int64, 'ecIds', 11);
  createCompanyId = int64('ccId', 12);
  phoneNumberToAssign = text('pna', 13);
  companyListType = one(CompanyListType, 'clt', 14);
  personListType = one(PersonListType, 'plt', 15);
  salesReferenceIds = list(Int64, 'srids', 16);
  salesTeamIds = list(Int64, 'stids', 17);
  groupIds = list(Int64, 'gids', 18);
}

export class PersonCreateUserRequest extends Message {
  static override className = 'PersonCreateUserRequest';
  static override wireOrder = [4, 5, 2, 3];

  personIds = unordered(Int64, 'personIds', 2);
  emailAsLogin = bool('emailAsLogin', 3);
  roleIds = unordered(Int64, 'roleIds', 4);
  groupIds = unordered(Int64, 'groupIds', 5);
}

export class PersonCreateUserResponse extends Message {
  static override className = 'PersonCreateUserResponse';

  rejectionReasonByPersonId = mapByNumber(Text, 'rejectionReasonByPersonId', 2);
}

export class PersonJidRequest extends Message {
  static override className = 'PersonJidRequest';

  personIds = list(Int64, 'personIds', 2);
}

export class PersonJidResponse extends Message {
  static override className = 'PersonJidResponse';

  jidByPersonId = mapByNumber(Text, 'jidByPersonId', 2);
}

export class GroupActionRequest extends Message {
  static override className = 'GroupActionRequest';

  userIds = list(Int64, 'userIds', 2);
  groupIds = list(Int64, 'groupIds', 3);
  join = bool('join', 4);
}

export class GroupActionResponse extends Message {
  static override className = 'GroupActionResponse';

  userIds = mapByNumber(Text, 'userIds', 2);
  groupIds = mapByNumber(Text, 'groupIds', 3);
  join = mapByNumber(Text, 'join', 4);
}

export class GroupRequest extends Message {
  static override className = 'GroupRequest';
  static override tag = { gr: 'GroupRequest' };
  static override wireOrder = [3, 2, 5, 4];

  groupId = int64('groupId', 2);
  companyId = int64('companyId', 3);
  personId = int64('personId', 4);
  tenantId = int64('tenantId', 5);
}

export class LocationRequest extends Message {
  static override className = 'LocationRequest';

  companyId = int64('companyId', 2);
  hideClosed = bool('hideClosed', 3);
}

export class RightsGroup extends Message {
  static override className = 'RightsGroup';

  category = text('category', 2);
  name = text('name', 3);
  label = text('label', 4);
  right = one(UserRight, 'right', 5);
  allRight = one(UserRight, 'allRight', 6);
  tenantRight = one(UserRight, 'tenantRight', 7);
  companyRight = one(UserRight, 'companyRight', 8);
  groupRight = one(UserRight, 'groupRight', 9);
  ownRight = one(UserRight, 'ownRight', 10);
}

export class Role extends Message {
  static override className = 'Role';

  id = int64('id', 2);
  tenantId = int64('tenantId', 3);
  companyId = int64('companyId', 4);
  name = text('name', 5);
  description = text('description', 6);
  lastModifiedByUserId = int64('lmb', 7);
  lastModifiedAt = date('lmat', 8);
  rights = unordered(Text, 'rights', 9);
}

export class UserRightIncludes extends Message {
  static override className = 'UserRightIncludes';

  userRight = one(UserRight, 'userRight', 2);
  included = list(UserRight, 'included', 3);
}

export class RoleDetails extends Message {
  static override className = 'RoleDetails';

  role = one(Role, 'rl', 2);
  rightsGroups = list(RightsGroup, 'rg', 3);
  labelByUserRight = map(Text, 'url', 4);
  descriptionByUserRight = map(Text, 'urd', 5);
  includes = list(UserRightIncludes, 'uri', 6);
  rightToApplyByGroup = map(Text, 'r2g', 7);
  serializedId = id('serializedId', 8);

  get id() {
    return this.serializedId;
  }
}

export class RoleRequest extends Message {
  static override className = 'RoleRequest';
  static override wireOrder = [5, 3, 2, 6, 4];

  tenantId = int64('tenantId', 2);
  companyId = int64('companyId', 3);
  defaultRoles = optionalBool('defaultRoles', 6);
  twoLetterLang = text('twoLetterLang', 4);
  metaData = optionalBool('metaData', 5);
}

export class Team extends Message {
  static override className = 'Team';

  id = int64('id', 2);
  companyId = int64('co', 3);
  name = text('na', 4);
  description = text('des', 5);
  email = text('email', 6);
  voipTeam = bool('vt', 7);
  parallelRing = bool('pr', 8);
  preventLastBookOut = bool('plb', 9);
  teamNumber = text('tno', 10);
  personsIds = unordered(Int64, 'ps', 11);
  divisionsIds = unordered(Int64, 'divs', 12);
  devicesIds = unordered(Int64, 'apiDetails', 13);
  routesIds = unordered(Int64, 'rs', 14);
}

export class DeviceIdsOfPersonId extends Message {
  static override className = 'DeviceIdsOfPersonId';
  static override wireOrder = [3, 2];

  personId = int64('personId', 2);
  deviceIds = unordered(Int64, 'deviceIds', 3);
}

export class TeamDetails extends Message {
  static override className = 'TeamDetails';
  static override wireOrder = [3, 2, 5, 4];

  team = one(Team, 'team', 2);
  routesFromRingIds = list(Int64, 'routesFromRingIds', 3);
  bookableDevices = list(DeviceIdsOfPersonId, 'bookableDevices', 4);
  serializedId = id('serializedId', 5);

  get id() {
    return this.serializedId;
  }
}

export class TeamRequest extends Message {
  static override className = 'TeamRequest';
  static override wireOrder = [6, 3, 5, 2, 4];

  tenantId = int64('tenantId', 2);
  companyId = int64('companyId', 3);
  personId = int64('personId', 4);
  companyByPersonId = int64('companyByPersonId', 5);
  voipTeam = optionalBool('voipTeam', 6);
}

export class TeamRow extends Message {
  static override className = 'TeamRow';
  static override wireOrder = [2, 4, 3];

  team = one(Team, 'team', 2);
  tenant = one(Tenant, 'tenant', 3);
  serializedId = id('serializedId', 4);

  get id() {
    return this.serializedId;
  }
}

family(DummyContact, { 3: DummyPerson, 2: DummyCompany }, { standsAlone: false });

contents({
  820: AddressBookActionRequest,
  821: AddressBookDeleteInfoResponse,
  822: AddressBookDeleteProgress,
  823: AddressBookInfoResponse,
  824: DummyContact,
  825: ListQuery,
  826: ListResponse,
  827: BankAccountRequest,
  828: ContactRequest,
  829: PersonCreateUserRequest,
  830: PersonCreateUserResponse,
  831: PersonJidRequest,
  832: PersonJidResponse,
  833: GroupActionRequest,
  834: GroupActionResponse,
  835: GroupRequest,
  836: LocationRequest,
  837: RoleDetails,
  838: RoleRequest,
  839: TeamRequest,
});

entities({ 845: BankAccountDetails, 846: Role, 847: Team, 848: TeamDetails, 849: TeamRow });
