/** Which people and companies to look for, and what to do with the people found. */
import {
  bool,
  contents,
  enumeration,
  Int64,
  int64,
  list,
  type MemberOf,
  Message,
  mapByNumber,
  one,
  Text,
  text,
  unordered,
} from '../codec/fields';

export type ContactRequestMode = MemberOf<typeof ContactRequestMode>;
export const ContactRequestMode = enumeration('ContactRequestMode', ['Company', 'Person', 'Both']);

export type CompanyListType = MemberOf<typeof CompanyListType>;
export const CompanyListType = enumeration('CompanyListType', [
  'All',
  'HasVoipDomain',
  'Households',
  'HasUser',
  'Mine',
  'NotInAddressbook',
]);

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
  /** A new contact gets this number. */
  phoneNumberToAssign = text('pna', 13);
  companyListType = one(CompanyListType, 'clt', 14);
  personListType = one(PersonListType, 'plt', 15);
  salesReferenceIds = list(Int64, 'srids', 16);
  salesTeamIds = list(Int64, 'stids', 17);
  groupIds = list(Int64, 'gids', 18);
}

/** Gives people a login. */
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

  /** The people who got none; any entry makes it a failure. */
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

contents({
  1340: ContactRequest,
  1341: PersonCreateUserRequest,
  1342: PersonCreateUserResponse,
  1343: PersonJidRequest,
  1344: PersonJidResponse,
});
