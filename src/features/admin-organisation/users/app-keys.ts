import { inject } from '@angular/core';
import { UserAppKeyDetailsClientService, UserAppKeyRowClientService } from '#api/clients/organisation';
import { UserAppKey, UserAppKeyDetails, UserAppKeyRequest, UserAppKeyRow } from '#api/messages/user-security';
import { User } from '#api/messages/users';
import { entityScreen } from '#ui/forms/contract/entity-screen';
import { FieldTypes } from '#ui/forms/contract/field-types';
import { describeFields, field, key, unique } from '#ui/forms/contract/fields';
import type { FormState } from '#ui/forms/contract/form-state';
import { AppRef } from '#ui/frame/contract/layout';
import { AppKeyPasswordComponent } from './app-key-password.component';

const lists = ['ApiDetails', 'ApiList', 'ApiWrite'] as const;
const { BooleanNotNull: flag } = FieldTypes;

/** What a key opens. */
const usesOfAll = [
  'webdav',
  'exports',
  'ftp',
  'ldap',
  'ldapAuthOnly',
  'xmpp',
  'apiv1',
  'provisioning',
] as const;
/** The last one is not open on every server. */
const uses = [...usesOfAll, 'backendApiv2'] as const;
const columnOf = (name: (typeof uses)[number]) =>
  ({ field: `userAppKey.${name}`, onlyInTable: true, hideIfEmpty: true }) as const;

const appKeyFields = describeFields(
  UserAppKey,
  lists,
  {
    id: key,
    userId: unique(FieldTypes.LookupNotNull(User), 'ApiDetails', 'ApiList', 'ApiWrite'),
    name: unique(FieldTypes.StringNotNull(128), 'ApiDetails', 'ApiList', 'ApiWrite'),
    active: field(flag, 'ApiDetails', 'ApiList'),
    webdav: flag,
    exports: flag,
    ftp: flag,
    ldap: flag,
    ldapAuthOnly: flag,
    xmpp: flag,
    apiv1: flag,
    provisioning: flag,
    backendApiv2: flag,
    createdAt: field(FieldTypes.DateTimeNotNull, 'ApiDetails'),
    lastUse: field(FieldTypes.DateTimeNull, 'ApiDetails', 'ApiList'),
  },
  { orderFields: ['active', 'id', 'name', 'user.loginName', 'user.loginName,name', ...uses] },
);

const inline = FieldTypes.InlineNotNull(appKeyFields);
const rowFields = describeFields(
  UserAppKeyRow,
  lists,
  { userAppKey: inline },
  { orderFields: appKeyFields.orderFields },
);
const detailsFields = describeFields(
  UserAppKeyDetails,
  lists,
  { userAppKey: inline, allowApiV2AppKeys: field(flag, 'ApiDetails') },
  { orderFields: appKeyFields.orderFields },
);

interface AppKeyFilter {
  readonly userId?: number;
}

/** Passwords that other programs use in place of the user's own. */
export const userAppKeyScreen = entityScreen({
  entityName: 'UserAppKey',
  iconCssClass: 'icon-key',
  service: UserAppKeyRowClientService,
  fields: rowFields,
  details: { service: UserAppKeyDetailsClientService, fields: detailsFields },
  columns: [
    'userAppKey.name',
    { field: 'userAppKey.active' },
    { field: 'userAppKey.lastUse', orderField: false },
    {
      field: 'userAppKey.userId',
      orderField: 'user.loginName,name',
      visible: ({ userId }: AppKeyFilter) => !userId,
      onlyInTable: true,
    },
    ...usesOfAll.map(columnOf),
  ],
  moreColumns: ({ allowApiV2AppKeys }) => (allowApiV2AppKeys ? [columnOf('backendApiv2')] : []),
  filter: {} as AppKeyFilter,
  request: ({ userId }) => UserAppKeyRequest.of({ userId }),
  form: [
    { visible: (form) => form.mode() !== 'Create' && !form.multiselect(), fields: [AppKeyPasswordComponent] },
    {
      // Among the keys of one user, nobody needs to be told whose they are.
      visible: (form) => form.mode() === 'Create' || !inject(AppRef).appSettings().filter?.userId,
      fields: ['userAppKey.userId'],
    },
    {
      fields: ['userAppKey.name'],
    },
    {
      titleKey: 'userAppKey.uses',
      fields: uses.map((name) => ({
        field: `userAppKey.${name}` as const,
        visible: (form: FormState<UserAppKeyDetails>) =>
          name !== 'backendApiv2' || !!form.current().allowApiV2AppKeys,
      })),
    },
    {
      visible: (form) => form.mode() === 'View',
      fields: ['userAppKey.createdAt', 'userAppKey.lastUse'],
    },
  ],
  newInstance: (_, { userId = 0 }) => UserAppKeyDetails.of({ userAppKey: UserAppKey.of({ userId }) }),
});
