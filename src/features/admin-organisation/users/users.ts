import { inject } from '@angular/core';
import { UserClientService, UserRowClientService } from '#api/clients/entities';
import { LoginService } from '#api/contract/login';
import { Address, Company, Person } from '#api/messages/contacts';
import { Group, Location } from '#api/messages/organisation';
import { Role } from '#api/messages/roles';
import { UserResponse } from '#api/messages/user-administration';
import { Settings, User } from '#api/messages/users';
import { passwordRefusals } from '#features/settings/shared/password-refusals';
import { type EntityApp, entityScreen } from '#ui/forms/contract/entity-screen';
import { FieldTypes } from '#ui/forms/contract/field-types';
import type { FormState } from '#ui/forms/contract/form-state';
import { AccessCheckerService } from '#ui/frame/contract/access-checker';
import { contactGroup, postalFields } from '../addresses';
import { ContactHeadComponent } from '../contact-head.component';
import { nameOf } from '../contacts';
import { knownDeviceApp, userAppKeyApp } from '../contract/apps';
import { NameCellComponent } from '../name-cell.component';
import { UserMfaComponent } from '../shared/user-mfa.component';
import { telephonyLists } from '../telephony-lists';
import { ActiveLineComponent } from './active-line.component';
import { MailPasswordComponent, PasswordComponent } from './password.component';
import { QuickDialKeysComponent } from './quick-dial-keys.component';
import { userActions } from './user-actions';
import { type UserSecrets, userDetailsFields, userRowFields } from './user-fields';
import { sendSecrets, type UserFilter, userRequest } from './user-request';
import { UsersMfaComponent } from './users-mfa.component';

const { BooleanNull, LookupNull, Set: SetOf } = FieldTypes;
const main = 'user.tab.user';
const security = 'user.tab.security';
const gigabyte = 2 ** 30;

const yesNo = [{ value: true }, { value: false }];

const isNew = (form: FormState<UserResponse>) => form.mode() === 'Create';
const isShown = (form: FormState<UserResponse>) => form.mode() === 'View';
const mayReadMfa = (form: FormState<UserResponse>) => {
  const [user] = form.objects();
  return form.showsOne() && !!(user?.readMfaOtpAllowed || user?.readMfaEmailAllowed);
};
/** Some servers have no such lists. */
const isOffered = (list: EntityApp) => inject(AccessCheckerService).isEnabled(list);
const ofPerson = ({ user }: UserResponse) => ({ personId: user?.personId });
const ofUser = ({ user }: UserResponse) => ({ userId: user?.id });
const isSame = (again: string | undefined, first: string | undefined) =>
  (again ?? '').trim() === (first ?? '').trim() ? undefined : 'login.passwordNotSameError';

/** Who can log in, and with what. */
export const userScreen = entityScreen({
  entityName: 'User',
  iconCssClass: 'icon-person',
  titleKey: 'navigation.access.user',
  service: UserRowClientService,
  fields: userRowFields,
  details: { service: UserClientService, fields: userDetailsFields },
  columns: [
    {
      field: 'person',
      labelKey: 'field.name',
      value: ({ person, user }) => nameOf(person) || user?.loginName,
      cell: NameCellComponent,
      width: 190,
      orderField: 'person.sortName',
    },
    { field: 'person.externaldivision', orderField: false, onlyInTable: true },
    { field: 'person.personAddress.internalNumber', orderField: false },
    { field: 'user.lastPasswordUse', width: 130, onlyInTable: true },
    { field: 'user.loginName', onlyInTable: true },
    { field: 'user.banned', hideIfEmpty: true },
    { field: 'user.test', hideIfEmpty: true, right: 'Administrator' },
    { field: 'mfaActive', onlyInTable: true, right: 'ReadCompanyMfaMethods' },
    {
      field: 'company.name',
      labelKey: 'field.companyId',
      orderField: 'company.name',
      onlyInTable: true,
      right: 'ReadTenantUsers',
    },
  ],
  filter: {} as UserFilter,
  filterFields: [
    { name: 'approved', type: BooleanNull, options: yesNo, labelKey: 'user.approved' },
    { name: 'banned', type: BooleanNull, options: yesNo, labelKey: 'user.banned' },
    {
      name: 'mail',
      type: BooleanNull,
      options: yesNo,
      labelKey: 'user.mailUser',
      right: 'AdminCompanyMailUsers',
    },
    {
      name: 'unpersonalized',
      type: BooleanNull,
      options: yesNo,
      labelKey: 'user.unpersonalizedAccount',
      right: 'Administrator',
    },
    { name: 'test', type: BooleanNull, options: yesNo, labelKey: 'user.test', right: 'Administrator' },
    {
      name: 'groupAffiliation',
      type: BooleanNull,
      options: yesNo,
      labelKey: 'user.filter.groupAffiliation',
      right: 'Administrator',
    },
    {
      name: 'mfaFilter',
      type: FieldTypes.EnumNull({ Yes: 'Yes', No: 'No', Email: 'Email' }, 'user.filter.mfa.'),
      labelKey: 'field.twoFactorAuthenticationPolicy',
      right: 'ReadCompanyMfaMethods',
    },
    {
      name: 'companyIds',
      type: SetOf(LookupNull(Company)),
      labelKey: 'generic.companies',
      right: 'ReadTenantUsers',
      lookupFilter: () => ({ companyType: 'HasUser' }),
    },
    { name: 'companyNumberStartsWith', type: FieldTypes.StringNull(), right: 'ReadTenantUsers' },
    {
      name: 'withEmployee',
      type: BooleanNull,
      options: yesNo,
      labelKey: 'field.employee',
      right: 'ReadTenantUsers',
    },
    { name: 'roleIds', type: SetOf(LookupNull(Role)), labelKey: 'generic.roles' },
    { name: 'groupIds', type: SetOf(LookupNull(Group)), labelKey: 'generic.groups' },
    { name: 'locationIds', type: SetOf(LookupNull(Location)), labelKey: 'generic.locations' },
  ],
  request: userRequest,
  head: ContactHeadComponent,
  form: [
    {
      tabKey: main,
      fields: [
        {
          field: 'user.personId',
          disabled: (form) => !isNew(form),
          lookupFilter: () => ({ listType: 'Person' }),
        },
        ...(['user.loginName', 'user.plaintextAlternateLoginNames'] as const),
        ...(['user.rolesIds', 'user.groupsIds', 'user.readGroupsIds', 'user.approved'] as const),
        ...(['user.banned', 'user.test', 'user.unpersonalizedAccount'] as const),
      ],
    },
    {
      tabKey: main,
      titleKey: 'generic.person',
      visible: (form) => !isNew(form) && !form.multiselect(),
      fields: [{ field: 'person.personImages', inputs: { accept: 'image/*' } }],
    },
    {
      ...contactGroup('personAddress', ['internalNumber', 'phone1', 'mobile1', 'email']),
      tabKey: main,
      visible: (form) => !isNew(form) && !form.multiselect(),
    },
    {
      tabKey: main,
      titleKey: 'contact.address',
      visible: (form) => !isNew(form) && !form.multiselect(),
      fields: postalFields('personAddress'),
    },
    {
      tabKey: 'user.tab.telephony',
      visible: (form) => form.showsOne() && !!form.objects()[0]?.userLinesReadAllowed,
      fields: [ActiveLineComponent],
    },
    ...telephonyLists(
      { Route: ofPerson, Device: ofPerson, AutoconfigDevice: ofPerson },
      {
        tabKey: 'user.tab.telephony',
        visible: (form) => !!(form.objects()[0] as UserResponse | undefined)?.adminUserAllowed,
      },
    ),
    { tabKey: security, fields: [PasswordComponent] },
    {
      tabKey: security,
      fields: [
        {
          field: 'user.requireMultiFactorAuthentication',
          // Otherwise a button beside the second factors does it.
          visible: (form) => form.modify() || form.multiselect(),
        },
        ...(['user.externalLoginName', 'user.externalLoginOnly'] as const),
        {
          field: 'newPin',
          password: true,
          labelDescriptionKey: 'user.newPin.hint',
          visible: (form) => form.modify(),
        },
      ],
    },
    {
      tabKey: security,
      titleKey: 'userRow.mfaActive',
      visible: mayReadMfa,
      fields: [UserMfaComponent],
    },
    {
      tabKey: security,
      titleKey: 'userRow.mfaActive',
      visible: (form) => isShown(form) && form.multiselect(),
      fields: [UsersMfaComponent],
    },
    {
      tabKey: security,
      visible: (form) =>
        form.showsOne() && !!form.objects()[0]?.authenticatedDeviceEnabled && isOffered(knownDeviceApp),
      fields: [{ list: knownDeviceApp, filter: ofUser }],
    },
    {
      tabKey: security,
      visible: (form) => mayReadMfa(form) && isOffered(userAppKeyApp),
      fields: [{ list: userAppKeyApp, filter: ofUser }],
    },
    {
      tabKey: 'generic.settings',
      fields: [
        ...([
          'user.settings.userInterfaceLanguage',
          'user.settings.timezone',
          'user.settings.uiMode',
        ] as const),
        'user.visibleBillingTypesIds',
      ],
    },
    {
      tabKey: 'generic.settings',
      titleKey: 'generic.email',
      fields: [
        'user.mailUser',
        {
          field: 'user.settings.mailQuota',
          inputs: { factor: gigabyte, unitKey: 'user.gigabyte', minValue: 0 },
        },
        ...(['user.settings.mailGreyListing', 'user.settings.mailPrimaryAddress'] as const),
        MailPasswordComponent,
      ],
    },
    {
      tabKey: 'generic.settings',
      fields: [{ field: 'user.settings.quickDialKeys', component: QuickDialKeysComponent }],
    },
    {
      tabKey: 'generic.settings',
      visible: isShown,
      fields: [
        'user.createdAt',
        'user.lastModifiedByUserAt',
        'user.lastModifiedByUserId',
        'user.lastPasswordUse',
      ],
    },
  ],
  customValidatorByFieldName: {
    newPasswordRepeated: (again, user) => isSame(again as string, (user as UserSecrets).newPassword),
    newMailPasswordRepeated: (again, user) => isSame(again as string, (user as UserSecrets).newMailPassword),
  },
  refusals: passwordRefusals,
  newInstance: (_, { createForPersonId = 0 }) =>
    UserResponse.of({
      user: User.of({ personId: createForPersonId, approved: true, settings: new Settings() }),
      person: new Person(),
      personAddress: new Address(),
    }),
  copied: {
    'user.personId': false,
    'user.loginName': false,
    'user.plaintextAlternateLoginNames': false,
    'user.externalLoginName': false,
    'user.settings.mailPrimaryAddress': false,
  },
  actions: userActions,
  // Nobody gets back in after that.
  deletable: (id) => id !== inject(LoginService).user.value?.userId,
  onBeforeUpdateSend: sendSecrets,
  titleOf: ({ fullDisplay, person, user }) => nameOf(person) || fullDisplay || user?.loginName,
});
