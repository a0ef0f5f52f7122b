import { inject } from '@angular/core';
import { ContactClientService } from '#api/clients/entities';
import { AddressBook } from '#api/messages/address-books';
import { CompanyListType, ContactRequest, PersonListType } from '#api/messages/contact-requests';
import {
  Address,
  Company,
  CompanyPriority,
  CompanyRelation,
  CompanyStatus,
  Contact,
  Person,
  Tenant,
} from '#api/messages/contacts';
import { Campaign, Category } from '#api/messages/master-data';
import { Group, Team } from '#api/messages/organisation';
import { timedDialplans, timeValidators } from '#features/admin-telephony/shared/timed';
import { entityScreen, type FormField, type FormGroup } from '#ui/forms/contract/entity-screen';
import { FieldTypes } from '#ui/forms/contract/field-types';
import type { PathsOf } from '#ui/forms/contract/fields';
import type { FormState } from '#ui/forms/contract/form-state';
import { AppRef } from '#ui/frame/contract/layout';
import { contactGroup, email, phone, postalFields } from './addresses';
import { callJournalGroup } from './call-journal';
import { companyFields, contactFields, personFields } from './contact-fields';
import { ContactHeadComponent } from './contact-head.component';
import { contactApp } from './contract/apps';
import type { ContactFilter } from './contract/contact-filter';
import { createUsers } from './create-users';
import { NameCellComponent } from './name-cell.component';

const { EnumNull, LookupNull, Set: SetOf } = FieldTypes;

export function nameOf(contact: Contact | undefined): string {
  if (contact instanceof Person) return [contact.firstName, contact.lastName].filter(Boolean).join(' ');
  return (contact instanceof Company && contact.name) || '';
}

const addressOf = (contact: Contact) =>
  (contact instanceof Person && contact.personAddress) || contact.billingAddress;

const isPerson = (form: FormState<Contact>) => form.objects().every((contact) => contact instanceof Person);
const isCompany = (form: FormState<Contact>) => form.objects().every((contact) => contact instanceof Company);
const isSingle = (form: FormState<Contact>) => !form.multiselect();

const ids = (values: readonly (number | undefined)[] | undefined) => {
  const known = (values ?? []).filter((id) => id !== undefined && id > 0) as number[];
  return known.length ? known : undefined;
};

function requestFor(filter: ContactFilter, forForm: boolean): ContactRequest {
  const {
    companyType,
    createAddressBookId: _addressBook,
    createEmployee: _employee,
    listType = 'Both',
    numberToAssign,
    onlyEmployees = false,
    personType,
    scanned: _scanned,
    ...same
  } = filter;
  return ContactRequest.of({
    ...same,
    mode: listType,
    companyIds: ids(filter.companyIds),
    excludeCompanyIds: ids(filter.excludeCompanyIds),
    excludePersonIds: ids(filter.excludePersonIds),
    salesReferenceIds: ids(filter.salesReferenceIds),
    salesTeamIds: ids(filter.salesTeamIds),
    groupIds: ids(filter.groupIds),
    employee: onlyEmployees,
    companyListType: listType === 'Company' ? companyType : undefined,
    personListType: listType === 'Person' ? personType : undefined,
    phoneNumberToAssign: numberToAssign,
    // A company in a form may belong to others by now.
    superordinateCompanyId: forForm ? undefined : filter.superordinateCompanyId,
  });
}

type Path = PathsOf<typeof companyFields> | PathsOf<typeof personFields>;
type Fields = FormGroup<Contact, Path>;

const main = 'generic.mainData';
const more = 'generic.moreData';
const writtenBy = (
  field: 'createdAt' | 'createdById' | 'lastModifiedAt' | 'lastModifiedById' | 'lastImport',
) =>
  ({ field, disabled: () => true, visible: (form) => form.mode() === 'View' }) satisfies FormField<
    Contact,
    Path
  >;

const ofPersons: readonly Fields[] = [
  {
    tabKey: main,
    visible: isPerson,
    fields: [
      ...(['salutation', 'title', 'firstName', 'lastName'] as const),
      {
        field: 'companyId',
        lookupFilter: (form) => ({ addressBookId: (form.current() as Person).addressBookId || undefined }),
      },
      ...(['position', 'func', 'externaldivision', 'abbreviation'] as const),
      {
        field: 'locationId',
        lookupFilter: (form) => ({ companyId: (form.current() as Person).companyId }),
      },
      ...(['employee', 'droppedout'] as const),
    ],
  },
  {
    ...contactGroup('personAddress', [
      ...(['internalNumber', 'phone1', 'phone2', 'phone3', 'mobile1', 'mobile2', 'phonePrivate'] as const),
      ...(['mobilePrivate', 'fax', 'email', 'email1', 'email2', 'email3', 'website'] as const),
    ]),
    tabKey: main,
    visible: isPerson,
  },
  {
    tabKey: main,
    titleKey: 'contact.address',
    visible: isPerson,
    fields: postalFields('personAddress'),
  },
  {
    tabKey: more,
    visible: isPerson,
    fields: [
      { field: 'personImages', inputs: { accept: 'image/*' } },
      {
        field: 'superiorId',
        lookupFilter: (form) => ({
          listType: 'Person',
          companyIds: [(form.current() as Person).companyId],
        }),
      },
      ...(['profession', 'birthday', 'maritalStatus', 'personTenantId', 'distribution'] as const),
      ...(['decider', 'newsletter', 'mailblock'] as const),
      ...(['teamsIds', 'usersIds'] as const).map((field) => ({ field, disabled: () => true })),
      timedDialplans('timedDialplans'),
    ],
  },
];

/** What only concerns the employer. */
const employment: Fields = {
  tabKey: more,
  titleKey: 'contact.employment',
  visible: isPerson,
  fields: [
    ...(['employeeNumber', 'driversLicenseClass'] as const),
    ...(['empTaxNumber', 'salary', 'fixedSalary', 'provisionFactor', 'bonus', 'specials'] as const).map(
      (field) => ({ field, inputs: { hideEmptyValue: 0 } }),
    ),
  ],
};

const ofCompanies: readonly Fields[] = [
  {
    tabKey: main,
    visible: isCompany,
    fields: ['name', 'shortName', 'companyNumber', 'branch', 'household'],
  },
  {
    ...contactGroup('billingAddress', [
      'phone1',
      'phone2',
      'phone3',
      'mobile1',
      'mobile2',
      'fax',
      'email',
      'website',
    ]),
    tabKey: main,
    visible: isCompany,
  },
  {
    tabKey: main,
    titleKey: 'contact.address',
    visible: isCompany,
    fields: [...postalFields('billingAddress'), 'billingAddrIsShippingAddr'],
  },
  {
    tabKey: main,
    titleKey: 'contact.shippingAddress',
    visible: (form) => isCompany(form) && !form.value('billingAddrIsShippingAddr'),
    fields: [
      ...postalFields('shippingAddress'),
      ...contactGroup('shippingAddress', ['phone1', 'phone2', 'mobile1', 'fax', 'email']).fields,
    ],
  },
  {
    tabKey: more,
    visible: isCompany,
    fields: [
      {
        field: 'superordinateCompaniesIds',
        lookupFilter: (form) => ({
          listType: 'Company',
          excludeCompanyIds: form.objects().map(({ id }) => id),
        }),
      },
      { field: 'companyImages', inputs: { accept: 'image/*' } },
      {
        field: 'mainPersonId',
        lookupFilter: (form) =>
          ({ listType: 'Person', companyIds: [form.current().id] }) satisfies ContactFilter,
      },
      ...(['campaignId', 'companyRating', 'numberOfEmployees'] as const),
      { field: 'annualRevenue', inputs: { hideEmptyValue: 0 } },
      ...(['taxNumber', 'taxIdNumber', 'evnInBill', 'evnPerMail'] as const),
      ...(['validFrom', 'validTo'] as const),
      ...(['twoFactorAuthenticationPolicy', 'twoFactorEmailAuthenticationPolicy'] as const),
    ],
  },
  { ...callJournalGroup, tabKey: more, visible: isCompany },
];

/** What is added to one of them stands in it, and beside the company. */
const listOf = (createOnly: 'Person' | 'Company', filter: (id: number) => ContactFilter) => ({
  list: contactApp,
  createOnly,
  filter: ({ id, addressBookId }: Contact): ContactFilter => ({
    ...filter(id),
    listType: createOnly,
    createAddressBookId: addressBookId,
  }),
});

const related: readonly Fields[] = [
  {
    tabKey: 'contact.related',
    visible: (form) => isCompany(form) && isSingle(form) && form.mode() !== 'Create',
    fields: [
      listOf('Person', (id) => ({ companyIds: [id], createCompanyId: id })),
      listOf('Company', (id) => ({ superordinateCompanyId: id })),
    ],
  },
];

const common: readonly Fields[] = [
  {
    tabKey: more,
    fields: [
      { field: 'addressBookId', onlyWritable: true },
      ...(['referenceNumber', 'language', 'vip', 'customerRelation', 'supplierRelation'] as const),
      ...(['partnerRelation', 'contactStatus', 'contactPriority', 'categoriesIds', 'salesTeamId'] as const),
      {
        field: 'salesReferenceId',
        lookupFilter: () => ({ listType: 'Person', personType: 'Employees' }) satisfies ContactFilter,
      },
      ...(['description', 'comment'] as const),
      ...(['createdAt', 'createdById', 'lastModifiedAt', 'lastModifiedById', 'lastImport'] as const).map(
        writtenBy,
      ),
    ],
  },
  employment,
];

/** People and companies, in one list or each in their own. */
export const contactScreen = entityScreen({
  entityName: 'Contact',
  iconCssClass: 'icon-contacts',
  service: ContactClientService,
  // Those of people say all that the list shows of companies as well.
  fields: personFields,
  details: {
    service: ContactClientService,
    fields: contactFields,
    subclasses: [personFields, companyFields],
  },
  columns: [
    {
      field: 'searchname',
      labelKey: 'field.name',
      value: nameOf,
      cell: NameCellComponent,
      width: 190,
      orderField: 'searchname',
    },
    'companyId',
    { field: 'personAddress.phone1', value: (contact) => addressOf(contact)?.phone1, type: phone },
    {
      field: 'personAddress.mobile1',
      value: (contact) => addressOf(contact)?.mobile1,
      type: phone,
      onlyInTable: true,
    },
    {
      field: 'personAddress.email',
      value: (contact) => addressOf(contact)?.email,
      type: email,
      onlyInTable: true,
    },
    { field: 'companyNumber', hideIfEmpty: true },
    { field: 'employee', labelKey: 'contact.employee', hideIfEmpty: true, onlyInTable: true, width: 104 },
    { field: 'droppedout', hideIfEmpty: true, onlyInTable: true, width: 104 },
  ],
  filter: { listType: 'Both' } as ContactFilter,
  quickFilter: {
    name: 'listType',
    options: [
      { value: 'Both', labelKey: 'generic.all' },
      { value: 'Person', labelKey: 'generic.persons', titleKey: 'app.person.list' },
      { value: 'Company', labelKey: 'generic.companies', titleKey: 'app.company.list' },
    ],
  },
  filterFields: [
    {
      name: 'personType',
      type: EnumNull(PersonListType, 'PersonListType.'),
      visible: ({ listType }) => listType === 'Person',
    },
    {
      name: 'companyType',
      type: EnumNull(CompanyListType, 'CompanyListType.'),
      visible: ({ listType }) => listType === 'Company',
    },
    { name: 'tenantId', type: LookupNull(Tenant), right: 'ReadAllCompanys' },
    {
      name: 'companyIds',
      type: SetOf(LookupNull(Company)),
      labelKey: 'generic.companies',
      lookupFilter: ({ tenantId }) => ({ tenantId }),
    },
    { name: 'addressBookId', type: LookupNull(AddressBook) },
    { name: 'salesReferenceIds', type: SetOf(LookupNull(Person)), labelKey: 'field.salesReferenceId' },
    { name: 'salesTeamIds', type: SetOf(LookupNull(Team)), labelKey: 'field.salesTeamId' },
    { name: 'groupIds', type: SetOf(LookupNull(Group)), labelKey: 'generic.groups' },
    { name: 'categoriesIds', type: LookupNull(Category), labelKey: 'entity.Category', operator: 'Contains' },
    { name: 'campaignId', type: LookupNull(Campaign), operator: 'Equals' },
    { name: 'contactPriority', type: EnumNull(CompanyPriority, 'CompanyPriority.'), operator: 'Equals' },
    { name: 'contactStatus', type: EnumNull(CompanyStatus, 'CompanyStatus.'), operator: 'Equals' },
    { name: 'customerRelation', type: EnumNull(CompanyRelation, 'CompanyRelation.'), operator: 'Equals' },
  ],
  request: requestFor,
  head: ContactHeadComponent,
  form: [...ofPersons, ...ofCompanies, ...common, ...related],
  actions: [createUsers],
  createNames: ['Person', 'Company'],
  createVariants: [{ className: 'Person', labelKey: 'entity.Employee', filter: { createEmployee: true } }],
  kindOf: (contact) => (contact instanceof Person && contact.employee ? 'entity.Employee' : undefined),
  newInstance: (className, filter, name = '') => {
    const {
      companyIds,
      numberToAssign,
      onlyEmployees,
      scanned,
      superordinateCompanyId,
      tenantId = 0,
    } = filter;
    const { createAddressBookId = 0, addressBookId = createAddressBookId } = filter;
    const { createCompanyId: companyId = companyIds?.[0] ?? 0, createEmployee = onlyEmployees } = filter;
    if (scanned?.getClassName() === className) return scanned.deepCopy();
    const owner = { addressBookId, tenantId };
    const address = Address.of({ phone1: numberToAssign });
    if (className === 'Company')
      return Company.of({
        ...owner,
        billingAddress: address,
        shippingAddress: new Address(),
        superordinateCompaniesIds: superordinateCompanyId ? [superordinateCompanyId] : undefined,
      });
    const names = name.split(' ');
    const [lastName, firstName] = [names.pop(), names.join(' ')];
    return Person.of({
      ...owner,
      firstName,
      lastName,
      companyId,
      employee: !!createEmployee,
      personAddress: address,
    });
  },
  customValidatorByFieldName: timeValidators('timedDialplans'),
  copied: {
    companyNumber: false,
    employeeNumber: false,
    empTaxNumber: false,
    birthday: false,
    personImages: false,
    companyImages: false,
  },
  // The scanner goes on with what has been saved.
  deletable: () => !inject(AppRef).appSettings().filter?.scanned,
  deleteNoticeKey: (form) => (isCompany(form) ? 'contact.delete.company' : undefined),
  titleOf: nameOf,
});
