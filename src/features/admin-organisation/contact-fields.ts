import { AddressBook } from '#api/messages/address-books';
import {
  Company,
  CompanyImage,
  CompanyPriority,
  CompanyRelation,
  CompanyStatus,
  Contact,
  MaritalStatus,
  Person,
  PersonImage,
  Salutation,
  Tenant,
  TwoFactorAuthenticationPolicy,
  TwoFactorEmailAuthenticationPolicy,
} from '#api/messages/contacts';
import { ContactFieldList } from '#api/messages/field-lists';
import { Campaign, Category } from '#api/messages/master-data';
import { Location, Team } from '#api/messages/organisation';
import { User } from '#api/messages/users';
import { timedDialplanFields } from '#features/admin-telephony/shared/timed';
import { FieldTypes } from '#ui/forms/contract/field-types';
import { describeFields, field, key, unique } from '#ui/forms/contract/fields';
import { addressFields } from './addresses';
import { callJournalFields } from './call-journal';

const { BooleanNotNull: flag, DayNull: date, DateTimeNull: time, InlineNull, LookupNull } = FieldTypes;
const forForms = ['ApiDetails', 'ApiWrite'] as const;
const forAll = ['ApiList', ...forForms] as const;
const hr = ['ApiDetailsEmployeeHrFields', 'ApiWriteEmployeeHrFields'] as const;
const sharedHr = ['ApiDetailsSharedHrFields', 'ApiWriteSharedHrFields'] as const;
const billing = ['ApiDetailsBillingFields', 'ApiWriteBillingFields'] as const;

const text = field(FieldTypes.StringNull(300), ...forForms);
const address = field(InlineNull(addressFields), ...forAll);
const relation = field(FieldTypes.EnumNotNull(CompanyRelation, 'CompanyRelation.'), ...forForms);

const amount = field(FieldTypes.FloatNotNull(), ...hr);
const custom = field(FieldTypes.Map(FieldTypes.Unknown, FieldTypes.Unknown), ...forAll);

/** What people and companies have in common. */
export const contactFields = describeFields(
  Contact,
  ContactFieldList,
  {
    id: key,
    tenantId: field(LookupNull(Tenant), 'ApiDetailsTenant', 'ApiListTenant'),
    addressBookId: field(LookupNull(AddressBook), 'ApiDetails', 'ApiList', 'ApiWriteAddressBook'),
    companyNumber: unique(FieldTypes.StringNull(100), 'ApiDetails', 'ApiList', 'ApiWriteCompanyNumber'),
    referenceNumber: text,
    searchname: field(FieldTypes.StringNull(), 'ApiList'),
    language: field(FieldTypes.StringNull(10, { contentType: 'Locale' }), ...forForms),
    vip: field(flag, 'ApiDetails', 'ApiList', 'ApiWriteVip'),
    customerRelation: relation,
    supplierRelation: relation,
    partnerRelation: relation,
    contactStatus: field(FieldTypes.EnumNotNull(CompanyStatus, 'CompanyStatus.'), ...forForms),
    contactPriority: field(FieldTypes.EnumNotNull(CompanyPriority, 'CompanyPriority.'), ...forForms),
    categoriesIds: field(FieldTypes.Set(LookupNull(Category)), ...forForms),
    salesTeamId: field(LookupNull(Team), ...forForms),
    salesReferenceId: field(LookupNull(Person), ...forForms),
    comment: field(FieldTypes.StringNull(0, { multiline: true }), ...forForms),
    description: field(FieldTypes.StringNull(0, { multiline: true }), ...forForms),
    billingAddress: address,
    billingAddrIsShippingAddr: field(flag, ...forForms),
    shippingAddress: address,
    customStringFields: custom,
    customBoolFields: custom,
    customDateFields: custom,
    createdAt: field(time, 'ApiDetailsWrittenBy'),
    createdById: field(LookupNull(User), 'ApiDetailsWrittenBy'),
    lastModifiedAt: field(time, 'ApiDetailsWrittenBy'),
    lastModifiedById: field(LookupNull(User), 'ApiDetailsWrittenBy'),
    lastImport: field(time, 'ApiDetailsWrittenBy'),
  },
  { orderFields: ['companyNumber', 'id', 'searchname'] },
);

const companyImageFields = describeFields(CompanyImage, {}, { documentId: FieldTypes.IntNotNull() });

export const companyFields = describeFields(
  Company,
  ContactFieldList,
  {
    name: field(FieldTypes.StringNotNull(300), ...forAll, 'ApiWriteCompany'),
    shortName: text,
    branch: text,
    household: field(flag, ...forForms),
    numberOfEmployees: field(FieldTypes.IntNull({ min: 0 }), ...forForms),
    annualRevenue: field(FieldTypes.FloatNotNull(), ...forForms),
    companyRating: field(FieldTypes.IntNull(), ...forForms),
    campaignId: field(LookupNull(Campaign), ...forForms),
    companyImages: field(FieldTypes.Set(FieldTypes.InlineNotNull(companyImageFields)), ...forForms),
    callJournalReferenceOptions: field(FieldTypes.StringNull(0, { multiline: true }), ...forForms),
    callJournalSettings: field(FieldTypes.List(InlineNull(callJournalFields)), ...forForms),
    taxNumber: field(FieldTypes.StringNull(100), ...billing),
    taxIdNumber: field(FieldTypes.StringNull(100), ...billing),
    evnInBill: field(flag, ...billing),
    evnPerMail: field(flag, ...billing),
    validFrom: field(date, ...forForms),
    validTo: field(date, ...forForms),
    mainPersonId: field(LookupNull(Person), ...forForms),
    superordinateCompaniesIds: field(
      FieldTypes.Set(LookupNull(Company)),
      ...(['ApiDetails', 'ApiWriteSuperordinateCompany'] as const),
    ),
    twoFactorAuthenticationPolicy: field(
      FieldTypes.EnumNotNull(TwoFactorAuthenticationPolicy, 'TwoFactorAuthenticationPolicy.'),
      ...(['ApiReadCompany2faPolicy', 'ApiWriteCompany2faPolicy'] as const),
    ),
    twoFactorEmailAuthenticationPolicy: field(
      FieldTypes.EnumNotNull(TwoFactorEmailAuthenticationPolicy, 'TwoFactorEmailAuthenticationPolicy.'),
      ...(['ApiReadCompany2faPolicy', 'ApiWriteCompany2faPolicy'] as const),
    ),
  },
  { base: contactFields },
);

export const personImageFields = describeFields(PersonImage, {}, { documentId: FieldTypes.IntNotNull() });

export const personFields = describeFields(
  Person,
  ContactFieldList,
  {
    companyId: field(LookupNull(Company), ...forAll),
    locationId: field(LookupNull(Location), ...forForms),
    salutation: field(FieldTypes.EnumNotNull(Salutation, 'Salutation.'), ...forForms),
    title: text,
    firstName: field(FieldTypes.StringNull(100), ...forAll),
    lastName: field(FieldTypes.StringNotNull(100), ...forAll),
    abbreviation: text,
    position: text,
    func: text,
    profession: text,
    externaldivision: text,
    employee: field(flag, 'ApiDetails', 'ApiList', 'ApiWriteEmployee'),
    employeeNumber: field(
      FieldTypes.StringNull(100),
      ...(['ApiDetailsEmployeeNumber', 'ApiListEmployeeNumber', 'ApiWriteEmployeeNumber'] as const),
    ),
    droppedout: field(flag, ...forAll),
    superiorId: field(LookupNull(Person), ...sharedHr),
    birthday: field(date, ...sharedHr),
    maritalStatus: field(FieldTypes.EnumNotNull(MaritalStatus, 'MaritalStatus.'), ...hr),
    empTaxNumber: field(FieldTypes.IntNotNull(), ...hr),
    driversLicenseClass: field(FieldTypes.StringNull(100), ...hr),
    salary: amount,
    fixedSalary: amount,
    provisionFactor: amount,
    bonus: amount,
    specials: amount,
    personTenantId: text,
    distribution: text,
    newsletter: field(flag, ...forForms),
    mailblock: field(flag, ...forForms),
    decider: field(flag, ...forForms),
    personAddress: address,
    teamsIds: field(FieldTypes.Set(LookupNull(Team)), 'ApiDetails'),
    usersIds: field(FieldTypes.Set(LookupNull(User)), 'ApiDetails', 'ApiList'),
    personImages: field(FieldTypes.Set(FieldTypes.InlineNotNull(personImageFields)), ...forForms),
    timedDialplans: field(
      FieldTypes.List(FieldTypes.InlineNotNull(timedDialplanFields)),
      ...(['ApiDetailsTimedDialplans', 'ApiWriteTimedDialplans'] as const),
    ),
  },
  { base: contactFields },
);
