import { inject } from '@angular/core';
import { AddressBookClientService, AddressBookRowClientService } from '#api/clients/entities';
import { LoginService } from '#api/contract/login';
import {
  AccessControl,
  AccessControlAccessRight,
  AddressBook,
  AddressBookRequest,
  AddressBookRow,
} from '#api/messages/address-books';
import { Company, Person, Tenant } from '#api/messages/contacts';
import { AddressBookFieldList } from '#api/messages/field-lists';
import { Group } from '#api/messages/organisation';
import { User } from '#api/messages/users';
import { type AnyEntity, entityScreen, type FormField } from '#ui/forms/contract/entity-screen';
import { FieldTypes } from '#ui/forms/contract/field-types';
import { describeFields, field, key, unique } from '#ui/forms/contract/fields';
import type { FormState } from '#ui/forms/contract/form-state';
import { companyFields } from '../contact-fields';
import { contactApp } from '../contract/apps';
import { tenantFields } from '../tenants';
import { cleanAccessRights, missingRight, missingTarget } from './access-rights';
import { AccessSummaryComponent } from './access-summary.component';
import { AccessTargetComponent } from './access-target.component';
import { AddressBookJobsComponent } from './address-book-jobs.component';
import { MaskFlagComponent } from './mask-flag.component';
import { PrivateEditComponent } from './private-edit.component';

const { BooleanNotNull: flag, InlineNotNull, LookupNull, StringNull } = FieldTypes;
const forForms = [
  ...(['ApiDetails', 'ApiDetailsNotPrivate', 'ApiList'] as const),
  ...(['ApiWrite', 'ApiWriteAdminCompanyNotPrivate'] as const),
];

const accessRightFields = describeFields(
  AccessControlAccessRight,
  {},
  {
    everyone: flag,
    userDetachedId: LookupNull(User),
    groupDetachedId: LookupNull(Group),
    deny: flag,
    rightRead: flag,
    rightMask: FieldTypes.IntNull(),
  },
);

const rights = FieldTypes.List(FieldTypes.InlineNull(accessRightFields));
const accessLists = ['ApiDetails', 'ApiWrite'] as const;
const accessControlFields = describeFields(AccessControl, accessLists, {
  id: key,
  accessRights: rights,
  effectiveAccessRights: field(rights, 'ApiDetails'),
});

const addressBookFields = describeFields(
  AddressBook,
  AddressBookFieldList,
  {
    id: key,
    userId: field(
      FieldTypes.LookupNotNull(User),
      ...(['ApiDetails', 'ApiDetailsNotPrivate', 'ApiList', 'ApiWriteAdminCompanyNotPrivate'] as const),
    ),
    name: field(FieldTypes.StringNotNull(100), ...forForms),
    description: field(StringNull(255, { emptyAllowed: false }), ...forForms),
    priv: field(flag, 'ApiDetails', 'ApiDetailsNotPrivate', 'ApiList'),
    accessControl: field(
      InlineNotNull(accessControlFields, {
        ApiDetailsNotPrivate: 'ApiDetails',
        ApiWriteNotPrivate: 'ApiWrite',
      }),
      ...(['ApiDetailsNotPrivate', 'ApiWriteNotPrivate'] as const),
    ),
    contactNumberPrefix: unique(
      StringNull(5, { emptyAllowed: false }),
      ...(['ApiDetails', 'ApiDetailsNotPrivate', 'ApiWriteContactPrefix'] as const),
    ),
  },
  {
    orderFields: [
      ...['description', 'id', 'name', 'priv', 'user.company.name', 'user.company.tenant.name'],
      ...['user.company.name,user.company.companyNumber,name,user.person.sortName', 'user.person.sortName'],
    ],
  },
);

const forRows = { ApiDetails: 'ApiDetails', ApiList: 'ApiList' } as const;
const rowFields = describeFields(
  AddressBookRow,
  AddressBookFieldList,
  {
    addressBook: InlineNotNull(addressBookFields),
    company: field(InlineNotNull(companyFields, forRows), 'ApiDetails', 'ApiList'),
    tenant: field(InlineNotNull(tenantFields, forRows), 'ApiDetails', 'ApiList'),
  },
  { orderFields: addressBookFields.orderFields },
);

interface AddressBookFilter {
  readonly tenantId?: number;
  readonly companyId?: number;
  readonly personId?: number;
  readonly priv?: boolean;
}

/** What somebody has collected in private stays so. */
const mayListContacts = (form: FormState<AddressBook>) => {
  const [book] = form.objects();
  return form.showsOne() && (!book?.priv || book.userId === inject(LoginService).user.value?.userId);
};

const isEdited = (form: FormState<AnyEntity>) => form.modify();
const accessFields: readonly FormField<AnyEntity>[] = [
  { field: 'everyone' },
  { field: 'userDetachedId', component: AccessTargetComponent },
  { field: 'groupDetachedId', component: AccessTargetComponent },
  ...['deny', 'rightRead'].map((field) => ({ field })),
  { field: 'rightMask', component: MaskFlagComponent, labelKey: 'accessControl.write', inputs: { mask: 4 } },
  { field: 'rightMask', component: MaskFlagComponent, labelKey: 'accessControl.delete', inputs: { mask: 8 } },
];

/** Collections of contacts, for one user alone or for whoever may read them. */
export const addressBookScreen = entityScreen({
  entityName: 'AddressBook',
  iconCssClass: 'icon-book',
  service: AddressBookRowClientService,
  fields: rowFields,
  details: { service: AddressBookClientService, fields: addressBookFields },
  columns: [
    'addressBook.name',
    { field: 'addressBook.userId', orderField: 'user.person.sortName' },
    { field: 'addressBook.description', onlyInTable: true },
    { field: 'addressBook.priv', onlyInTable: true },
    {
      field: 'company.name',
      labelKey: 'field.companyId',
      orderField: 'user.company.name',
      onlyInTable: true,
    },
    {
      field: 'tenant.name',
      labelKey: 'field.tenantId',
      orderField: 'user.company.tenant.name',
      onlyInTable: true,
      right: 'ReadAllAddressBooks',
    },
  ],
  filter: {} as AddressBookFilter,
  filterFields: [
    { name: 'tenantId', type: LookupNull(Tenant), right: 'ReadAllAddressBooks' },
    { name: 'companyId', type: LookupNull(Company), right: 'ReadAllAddressBooks' },
    { name: 'personId', type: LookupNull(Person) },
  ],
  request: (filter) => AddressBookRequest.of(filter),
  form: [
    {
      fields: [
        { field: 'userId', disabled: (form) => !!form.value('priv') },
        ...(['name', 'description'] as const),
        { field: 'priv', component: PrivateEditComponent },
        'contactNumberPrefix',
      ],
    },
    {
      titleKey: 'accessControl.accessRights',
      visible: (form) => !form.value('priv'),
      fields: [
        {
          field: 'accessControl.accessRights',
          labelKey: 'accessControl.who',
          inputs: { moveAllowed: false },
          rowFields: [
            { field: 'everyone', component: AccessSummaryComponent, visible: (form) => !form.modify() },
            ...accessFields.map((access) => ({ ...access, visible: isEdited })),
          ],
        },
      ],
    },
    { visible: (form) => form.showsOne(), fields: [AddressBookJobsComponent] },
    { visible: mayListContacts, fields: [{ list: contactApp, filter: ({ id }) => ({ addressBookId: id }) }] },
  ],
  customValidatorByFieldName: {
    'accessControl.accessRights.rightRead': missingRight,
    'accessControl.accessRights.everyone': missingTarget,
  },
  newInstance: () => AddressBook.of({ accessControl: new AccessControl() }),
  deleteNoticeKey: () => 'addressBook.delete',
  onBeforeUpdateSend: cleanAccessRights,
});
