import { Company, Contact, Person, Tenant } from '#api/messages/contacts';
import { Device } from '#api/messages/devices';
import { SettingsFieldList, UserFieldList } from '#api/messages/field-lists';
import { BillingType } from '#api/messages/master-data';
import { Group, Team } from '#api/messages/organisation';
import { Role } from '#api/messages/roles';
import { Route } from '#api/messages/routes';
import { SoundFile } from '#api/messages/sound-files';
import { UserResponse } from '#api/messages/user-administration';
import { QuickDialKeySetting, Settings, UiMode, User, UserRow } from '#api/messages/users';
import { VoipDomain } from '#api/messages/voip-domains';
import { FieldTypes } from '#ui/forms/contract/field-types';
import {
  describeFields,
  FieldDescriptionList,
  field,
  key,
  type PathsOf,
  plainFields,
  unique,
} from '#ui/forms/contract/fields';
import { addressFields } from '../addresses';
import { companyFields, personFields, personImageFields } from '../contact-fields';
import { tenantFields } from '../tenants';

const { BooleanNotNull: flag, DateTimeNull: time, InlineNotNull, LookupNull, StringNull } = FieldTypes;
const SetOf = FieldTypes.Set;

const forDetails = ['ApiDetails', 'ApiDetailsAll', 'ApiDetailsTenant'] as const;
const forLists = ['ApiList', 'ApiListAll', 'ApiListTenant', 'ApiListAdmin'] as const;
const read = [...forDetails, ...forLists] as const;
const byAdministrators = ['ApiDetailsAdministrator', 'ApiWriteAdministrator'] as const;
const mail = ['ApiDetailsMail', 'ApiWriteMail'] as const;

const quickDialFields = describeFields(
  QuickDialKeySetting,
  {},
  {
    displayName: StringNull(),
    keycode: StringNull(),
    targetNumber: StringNull(),
    forwardCallToTargetNumber: StringNull(),
    contactId: LookupNull(Contact),
    contactNumberType: StringNull(),
    routeId: LookupNull(Route),
    teamBookingTeamId: LookupNull(Team),
    teamBookingDeviceId: LookupNull(Device),
    silentEmergencyCallTargetNumber: StringNull(),
    silentEmergencyCallActiveRouteId: LookupNull(Route),
    silentEmergencyCallSoundFileId: LookupNull(SoundFile),
  },
);

const settingsFields = describeFields(Settings, SettingsFieldList, {
  userInterfaceLanguage: field(StringNull(10, { contentType: 'Locale' }), 'ApiDetails', 'ApiWrite', 'ApiOwn'),
  timezone: field(StringNull(100, { contentType: 'TimeZone' }), 'ApiDetails', 'ApiWrite', 'ApiOwn'),
  uiMode: field(FieldTypes.EnumNull(UiMode, 'UiMode.'), 'ApiDetails', 'ApiWrite'),
  quickDialKeys: field(FieldTypes.List(InlineNotNull(quickDialFields)), 'ApiDetails', 'ApiWrite', 'ApiOwn'),
  mailQuota: field(FieldTypes.IntNull({ min: 0 }), 'ApiDetailsMail'),
  mailGreyListing: field(flag, 'ApiDetailsMail'),
  mailPrimaryAddress: field(StringNull(300, { contentType: 'Email' }), 'ApiDetailsMail'),
});

/** Which fields of a user's settings come with those of the user. */
const settingsLists = {
  ApiDetails: 'ApiDetails',
  ApiDetailsMail: 'ApiDetailsMail',
  ApiWrite: 'ApiWrite',
  ApiWriteCompany: 'ApiWriteCompany',
  ApiWriteMail: 'ApiDetailsMail',
  ApiWriteOwn: 'ApiOwn',
} as const;

const userFields = describeFields(
  User,
  UserFieldList,
  {
    id: key,
    loginName: unique(
      FieldTypes.StringNotNull(100),
      ...read,
      'ApiCreate',
      'ApiWriteCompany',
      'ApiWriteNotOwn',
    ),
    plaintextAlternateLoginNames: unique(
      StringNull(0, { multiline: true }),
      ...(['ApiDetails', 'ApiCreate', 'ApiWriteCompany', 'ApiWriteNotOwn'] as const),
    ),
    externalLoginName: unique(StringNull(300), 'ApiExternalLogin', 'ApiWriteExternalLogin'),
    externalLoginOnly: field(flag, 'ApiExternalLogin', 'ApiWriteExternalLogin'),
    requireMultiFactorAuthentication: field(flag, 'ApiDetailsMfa', 'ApiWriteCompanyNotOwn'),
    personId: unique(LookupNull(Person), ...read, 'ApiCreate'),
    companyId: field(LookupNull(Company), 'ApiDetailsTenant', 'ApiDetailsAll'),
    tenantId: field(LookupNull(Tenant), 'ApiDetailsAll'),
    approved: field(flag, ...read, 'ApiCreate', 'ApiWriteCompanyNotOwn'),
    banned: field(flag, ...read, 'ApiWriteCompanyNotOwn'),
    mailUser: field(flag, ...mail),
    test: field(flag, ...byAdministrators, 'ApiListAdmin'),
    unpersonalizedAccount: field(flag, ...byAdministrators, 'ApiListAdmin'),
    rolesIds: field(SetOf(LookupNull(Role)), ...forDetails, 'ApiCreate', 'ApiWriteCompanyNotOwn'),
    groupsIds: field(SetOf(LookupNull(Group)), ...forDetails, 'ApiCreate', 'ApiWriteGroups'),
    readGroupsIds: field(SetOf(LookupNull(Group)), ...forDetails, 'ApiWriteGroups'),
    visibleBillingTypesIds: field(SetOf(LookupNull(BillingType)), ...byAdministrators),
    chatName: field(StringNull(100), 'ApiDetails'),
    chatDomainId: field(LookupNull(VoipDomain), 'ApiDetails'),
    settings: FieldTypes.InlineNull(settingsFields, settingsLists),
    lastPasswordUse: field(time, ...read),
    createdAt: field(time, 'ApiDetails'),
    lastModifiedByUserAt: field(time, 'ApiDetails'),
    lastModifiedByUserId: field(LookupNull(User), 'ApiDetails'),
  },
  {
    orderFields: [
      'approved',
      'banned',
      'id',
      'lastPasswordUse',
      'loginName',
      'person.sortName',
      'company.name',
    ],
  },
);

const forRows = {
  ApiList: 'ApiList',
  ApiListAdmin: 'ApiList',
  ApiListAll: 'ApiList',
  ApiListTenant: 'ApiList',
};

/** A line of the list: the user with the person behind it. */
export const userRowFields = describeFields(
  UserRow,
  UserFieldList,
  {
    user: InlineNotNull(userFields),
    person: field(InlineNotNull(personFields, forRows), ...forLists),
    company: field(InlineNotNull(companyFields, forRows), 'ApiListAdmin', 'ApiListAll', 'ApiListTenant'),
    tenant: field(InlineNotNull(tenantFields, forRows), 'ApiListAdmin', 'ApiListAll'),
    mfaActive: field(FieldTypes.BooleanNull, 'ApiListMfa'),
  },
  { orderFields: userFields.orderFields },
);

const withImages = describeFields(
  Person,
  { ApiDetails: 'ApiDetails', ApiList: 'ApiList', ApiWrite: 'ApiWrite' },
  { personImages: FieldTypes.Set(InlineNotNull(personImageFields)) },
);

const detailsFields = describeFields(
  UserResponse,
  UserFieldList,
  {
    user: InlineNotNull(userFields),
    person: field(
      InlineNotNull(withImages, { ApiDetails: 'ApiDetails', ApiList: 'ApiList', ApiWrite: 'ApiWrite' }),
      ...(['ApiDetails', 'ApiList', 'ApiWrite'] as const),
    ),
    personAddress: field(
      FieldTypes.InlineNull(addressFields),
      ...(['ApiDetails', 'ApiWrite', 'ApiDetailsAdministrator', 'ApiDetailsConfidential'] as const),
      ...(['ApiDetailsExternalDialout', 'ApiDetailsMail', 'ApiDetailsVoipVipFeatures', 'ApiList'] as const),
    ),
  },
  { orderFields: userFields.orderFields },
);

/** What is only ever written: it travels with the request, and no answer holds it. */
const secrets = [
  ...(['oldPassword', 'newPassword', 'newPasswordRepeated'] as const),
  ...(['newMailPassword', 'newMailPasswordRepeated', 'newPin'] as const),
];
const written = plainFields([
  ...secrets.map((name) => ({ name, type: StringNull(300), labelKey: `user.${name}` })),
  { name: 'keepOtherDevices', type: flag, labelKey: 'user.keepOtherDevices' },
]);

export type UserSecrets = { readonly [Name in (typeof secrets)[number]]?: string } & {
  readonly keepOtherDevices?: boolean;
};

export const userDetailsFields = new FieldDescriptionList<
  UserResponse,
  PathsOf<typeof detailsFields> | keyof UserSecrets
>(
  detailsFields.entityClass,
  [
    ...detailsFields.fieldDescriptions,
    ...written.fieldDescriptions.map((description) => ({
      ...description,
      fieldLists: ['ApiWrite', 'ApiWriteOwn'],
    })),
  ],
  detailsFields.orderFields,
);
