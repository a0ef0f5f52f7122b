/** The people and companies of the server's address books, and the tenants that everything belongs to. */
import {
  bool,
  contents,
  date,
  double,
  entities,
  enumeration,
  family,
  Int64,
  int32,
  int64,
  list,
  type MemberOf,
  Message,
  map,
  OptionalBool,
  OptionalInt64,
  one,
  optionalInt32,
  Text,
  Time,
  text,
} from '../codec/fields';
import { TimedDialplan } from './callbacks';
import {
  CustomBoolFieldDefinition,
  CustomDateFieldDefinition,
  CustomStringFieldDefinition,
} from './custom-fields';
import { EntityDisplay } from './data-access';

/** The server spells `WidowedPartnerschip` so. */
export type MaritalStatus = MemberOf<typeof MaritalStatus>;
export const MaritalStatus = enumeration('MaritalStatus', [
  'Partnership',
  'Unknown',
  'Divorced',
  'Married',
  'Single',
  'WidowedPartnerschip',
  'Widowed',
  'Separated',
  'SeparatedPartnership',
]);

export type PreferredEmailEnum = MemberOf<typeof PreferredEmailEnum>;
export const PreferredEmailEnum = enumeration('PreferredEmailEnum', ['Email1', 'Email2', 'Email3']);

export type CompanyRelation = MemberOf<typeof CompanyRelation>;
export const CompanyRelation = enumeration('CompanyRelation', ['None', 'Prospect', 'Current', 'Past']);

export type CompanyStatus = MemberOf<typeof CompanyStatus>;
export const CompanyStatus = enumeration('CompanyStatus', ['None', 'Disabled', 'Ok']);

export type CompanyPriority = MemberOf<typeof CompanyPriority>;
export const CompanyPriority = enumeration('CompanyPriority', ['A', 'B', 'C', 'D', 'E']);

export type TwoFactorAuthenticationPolicy = MemberOf<typeof TwoFactorAuthenticationPolicy>;
export const TwoFactorAuthenticationPolicy = enumeration('TwoFactorAuthenticationPolicy', [
  'None',
  'Optional',
  'Mandatory',
]);

/** Whether a code by mail will do as the second factor. */
export type TwoFactorEmailAuthenticationPolicy = MemberOf<typeof TwoFactorEmailAuthenticationPolicy>;
export const TwoFactorEmailAuthenticationPolicy = enumeration('TwoFactorEmailAuthenticationPolicy', [
  'None',
  'Allowed',
  'Forbidden',
]);

export type Salutation = MemberOf<typeof Salutation>;
export const Salutation = enumeration('Salutation', ['None', 'Female', 'Male']);

/** What people and companies have in common. */
export class Contact extends Message {
  static override className = 'Contact';
  static override wireOrder = [30, 31, 29, 32, 33];

  id = int64('id', 4);
  createdAt = date('cra', 5);
  lastModifiedAt = date('lma', 6);
  lastImport = date('lim', 7);
  createdById = int64('crb', 8);
  lastModifiedById = int64('lmb', 9);
  comment = text('cm', 10);
  customerRelation = one(CompanyRelation, 'crel', 11, 'None');
  supplierRelation = one(CompanyRelation, 'srel', 12, 'None');
  partnerRelation = one(CompanyRelation, 'prel', 13, 'None');
  vip = bool('vip', 14);
  billingAddrIsShippingAddr = bool('bs', 15);
  billingAddress = one(Address, 'ba', 16);
  shippingAddress = one(Address, 'sa', 17);
  tenantId = int64('ten', 18);
  companyNumber = text('cno', 19);
  referenceNumber = text('rno', 20);
  language = text('lang', 21);
  searchname = text('srchnm', 22);
  contactStatus = one(CompanyStatus, 'cst', 23, 'Ok');
  contactPriority = one(CompanyPriority, 'cpr', 24, 'A');
  description = text('des', 25);
  salesTeamId = int64('ste', 26);
  /** The employee who looks after this contact. */
  salesReferenceId = int64('sr', 27);
  addressBookId = int64('ab', 28);
  vCards = list(PersonVcard, 'vc', 29);
  categoriesIds = list(OptionalInt64, 'ca', 30);
  /** By the name of the custom field, as the tenant defines it. */
  customDateFields = map(Time, 'cdf', 31);
  customBoolFields = map(OptionalBool, 'cbf', 32);
  customStringFields = map(Text, 'csf', 33);
}

export class Company extends Contact {
  static override className = 'Company';

  name = text('na', 2);
  shortName = text('sn', 3);
  branch = text('br', 4);
  validFrom = date('vf', 5);
  validTo = date('vt', 6);
  /** Itemised calls, with the bill or by mail. */
  evnInBill = bool('eib', 7);
  evnPerMail = bool('epm', 8);
  taxNumber = text('tn', 9);
  taxIdNumber = text('ti', 10);
  numberOfEmployees = optionalInt32('ne', 11);
  annualRevenue = double('ar', 12);
  companyRating = optionalInt32('cr', 13);
  /** A family rather than a business. */
  household = bool('hh', 14);
  campaignId = int64('cp', 15);
  mainPersonId = int64('mp', 16);
  ownerId = int64('ow', 17);
  recommendedById = int64('rb', 18);
  companyImages = list(CompanyImage, 'ci', 19);
  /** The companies that this one belongs to. */
  superordinateCompaniesIds = list(OptionalInt64, 'sc', 20);
  callJournalReferenceOptions = text('cjr', 21);
  callJournalSettings = list(CallJournalSettings, 'cjs', 22);
  twoFactorAuthenticationPolicy = one(TwoFactorAuthenticationPolicy, 'tfap', 23, 'None');
  twoFactorEmailAuthenticationPolicy = one(TwoFactorEmailAuthenticationPolicy, 'tfeap', 24, 'None');
}

export class Person extends Contact {
  static override className = 'Person';
  static override wireOrder = [
    8, 6, 15, 24, 26, 4, 12, 16, 27, 28, 20, 19, 31, 33, 21, 25, 23, 13, 10, 29, 17, 22, 7, 18, 14, 5, 30, 11,
    2, 9, 32, 34, 35, 3,
  ];

  salutation = one(Salutation, 'sal', 2, 'None');
  maritalStatus = one(MaritalStatus, 'ms', 3, 'Unknown');
  title = text('tit', 4);
  firstName = text('fn', 5);
  lastName = text('ln', 6);
  abbreviation = text('abb', 7);
  birthday = date('bd', 8);
  position = text('pos', 9);
  profession = text('pro', 10);
  func = text('func', 11);
  salary = double('sry', 12);
  externaldivision = text('ed', 13);
  mailblock = bool('mb', 14);
  newsletter = bool('nl', 15);
  distribution = text('dis', 16);
  decider = bool('dec', 17);
  droppedout = bool('do', 18);
  /** Free text of the customer's own, unlike `tenantId`. */
  personTenantId = text('pten', 19);
  employeeNumber = text('eno', 20);
  fixedSalary = double('fixedSalary', 21);
  empTaxNumber = int32('etn', 22);
  provisionFactor = double('pf', 23);
  specials = double('spe', 24);
  driversLicenseClass = text('dlc', 25);
  bonus = double('bon', 26);
  employee = bool('emp', 27);
  superiorId = int64('sup', 28);
  personAddress = one(Address, 'pa', 29);
  companyId = int64('com', 30);
  locationId = int64('loc', 31);
  /** The logins of this person. */
  usersIds = list(OptionalInt64, 'uid', 32);
  /** The first one is the portrait. */
  personImages = list(PersonImage, 'pi', 33);
  teamsIds = list(OptionalInt64, 'te', 34);
  timedDialplans = list(TimedDialplan, 'td', 35);
}

export class Address extends Message {
  static override className = 'Address';

  id = int64('id', 2);
  additional = text('add', 3);
  streetAndNumber = text('str', 4);
  postalCode = text('pc', 5);
  location = text('loc', 6);
  country = text('cn', 7);
  postalCodeOfficeBox = text('pco', 8);
  officeBox = text('ob', 9);
  internalNumber = text('in', 10);
  phone1 = text('p1', 11);
  phone2 = text('p2', 12);
  denotationPhone2 = text('dp2', 13);
  phone3 = text('p3', 14);
  denotationPhone3 = text('dp3', 15);
  phonePrivate = text('pp', 16);
  mobile1 = text('m1', 17);
  mobile2 = text('m2', 18);
  denotationMobile2 = text('dm2', 19);
  mobilePrivate = text('mp', 20);
  fax = text('f', 21);
  /** The chat address. */
  chatId = text('jid', 22);
  /** Stands beside the three among which `preferredEmail` chooses. */
  email = text('em', 23);
  email1 = text('em1', 24);
  email2 = text('em2', 25);
  email3 = text('em3', 26);
  preferredEmail = one(PreferredEmailEnum, 'pe', 27, 'Email1');
  website = text('web', 28);
  emailConfirmed = bool('ec', 29);
}

/** Links a stored document to its owner; the derived classes say whose it is. */
export class ObjectAttachment extends Message {
  static override className = 'ObjectAttachment';

  id = int64('id', 7);
  documentId = int64('d', 8);
}

export class Tenant extends Message {
  static override className = 'Tenant';

  id = int64('id', 2);
  name = text('name', 3);
  taxNumber = text('tn', 4);
  /** Several in one text. */
  mailDomains = text('md', 5);
  branches = text('br', 6);
  personCustomStringFields = list(CustomStringFieldDefinition, 'pcsf', 7);
  personCustomDateFields = list(CustomDateFieldDefinition, 'pcdf', 8);
  personCustomBoolFields = list(CustomBoolFieldDefinition, 'pcbf', 9);
  companyCustomStringFields = list(CustomStringFieldDefinition, 'ccsf', 10);
  companyCustomDateFields = list(CustomDateFieldDefinition, 'ccdf', 11);
  companyCustomBoolFields = list(CustomBoolFieldDefinition, 'ccbf', 12);
  companyBillingFields = bool('cbif', 13);
  contractCustomStringFields = list(CustomStringFieldDefinition, 'vcsf', 14);
  contractCustomDateFields = list(CustomDateFieldDefinition, 'vcdf', 15);
  contractCustomBoolFields = list(CustomBoolFieldDefinition, 'vcbf', 16);
  /** What its users see unless they are told otherwise. */
  userDefaultVisibleBillingTypesIds = list(OptionalInt64, 'udvb', 17);
  twoFactorAuthenticationPolicy = one(TwoFactorAuthenticationPolicy, 'tfap', 18, 'None');
  twoFactorEmailAuthenticationPolicy = one(TwoFactorEmailAuthenticationPolicy, 'tfeap', 19, 'None');
}

export class TenantRequest extends Message {
  static override className = 'TenantRequest';
  static override tag = { te: 'TenantRequest' };

  tenantId = int64('tenantId', 2);
}

export class PersonVcard extends ObjectAttachment {
  static override className = 'PersonVcard';

  personId = int64('personId', 2);
}

export class PersonImage extends ObjectAttachment {
  static override className = 'PersonImage';

  personId = int64('personId', 2);
}

export class ChatRoomImage extends ObjectAttachment {
  static override className = 'ChatRoomImage';

  chatRoomId = int64('chatRoomId', 2);
}

export class CompanyImage extends ObjectAttachment {
  static override className = 'CompanyImage';

  companyId = int64('companyId', 2);
}

export class OutgoingFaxAttachment extends ObjectAttachment {
  static override className = 'OutgoingFaxAttachment';

  outgoingFaxId = int64('outgoingFaxId', 2);
}

/** The note that a journal entry of this kind starts with. */
export class CallJournalSettings extends Message {
  static override className = 'CallJournalSettings';
  static override wireOrder = [5, 2, 4, 3];

  companyId = int64('companyId', 2);
  groupId = int64('groupId', 3);
  referenceOption = text('referenceOption', 4);
  template = text('template', 5);
}

/** What was recognised on a business card, and who may be the same. */
export class VcardScannerResponse extends Message {
  static override className = 'VcardScannerResponse';
  static override wireOrder = [2, 4, 3, 5, 6];

  person = one(Person, 'sp', 2);
  company = one(Company, 'sc', 3);
  duplicatePersons = list(Int64, 'dp', 4);
  duplicateCompanies = list(Int64, 'dc', 5);
  /** The server spells it so. */
  dependendData = list(EntityDisplay, 'deps', 6);
}

family(Contact, { 2: Person, 3: Company });

family(ObjectAttachment, {
  2: ChatRoomImage,
  3: CompanyImage,
  4: OutgoingFaxAttachment,
  5: PersonImage,
  6: PersonVcard,
});

contents({ 580: TenantRequest, 581: VcardScannerResponse });

entities({ 605: Contact, 606: Address, 607: ObjectAttachment, 608: Tenant });
