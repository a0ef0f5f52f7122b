import {
  UserEmailAuthenticationMethodClientService,
  UserEmailAuthenticationMethodDetailsClientService,
  UserOtpAuthenticationMethodClientService,
  UserOtpAuthenticationMethodDetailsClientService,
} from '#api/clients/user-security';
import {
  UserEmailAuthenticationMethod,
  UserEmailAuthenticationMethodDetails,
  UserEmailAuthenticationMethodRequest,
  UserOtpAuthenticationMethod,
  UserOtpAuthenticationMethodDetails,
  UserOtpAuthenticationMethodRequest,
} from '#api/messages/user-security';
import { User } from '#api/messages/users';
import { ActivateMethodComponent } from '#features/login/shared/activate-method.component';
import { type EntityService, entityScreen } from '#ui/forms/contract/entity-screen';
import { FieldTypes } from '#ui/forms/contract/field-types';
import { describeFields, field, key, unique } from '#ui/forms/contract/fields';
import type { FormState } from '#ui/forms/contract/form-state';

const lists = ['ApiDetails', 'ApiList', 'ApiWrite'] as const;
const { BooleanNotNull: flag, IntNotNull, LookupNotNull, StringNotNull, StringNull } = FieldTypes;

/** Codes that follow from the time, or that are counted. */
export type OtpType = 'TOTP' | 'HOTP';

export interface SecondFactorFilter {
  /** Absent for those of everybody. */
  readonly userId?: number;
  /** Of a new one. */
  readonly type?: OtpType;
}

const userOrder = 'user.loginName';
/** It stays with its user. */
const isOld = <T extends object>(form: FormState<T>) => form.mode() !== 'Create';

const otpFields = describeFields(
  UserOtpAuthenticationMethod,
  lists,
  {
    id: key,
    userId: unique(LookupNotNull(User), 'ApiDetails', 'ApiList', 'ApiWrite'),
    name: unique(StringNotNull(128), 'ApiDetails', 'ApiList', 'ApiWrite'),
    type: field(
      FieldTypes.EnumNotNull({ TOTP: 'TOTP', HOTP: 'HOTP' }, 'userOtpAuthenticationMethod.type.'),
      'ApiDetails',
      'ApiList',
    ),
    active: field(flag, 'ApiDetails', 'ApiList'),
    createdAt: field(FieldTypes.DateTimeNotNull, 'ApiDetails'),
    hashFunction: field(StringNotNull(16), 'ApiDetails', 'ApiWrite'),
    codeLength: field(IntNotNull(), 'ApiDetails', 'ApiWrite'),
    hotpCounter: field(IntNotNull(), 'ApiDetails', 'ApiList', 'ApiWrite'),
    timePeriodSeconds: field(IntNotNull(), 'ApiDetails', 'ApiWrite'),
    discrepancy: field(IntNotNull(), 'ApiDetails', 'ApiWrite'),
  },
  { orderFields: ['active', 'id', 'name', 'type', userOrder, `${userOrder},name`] },
);

const typeOf = (form: FormState<UserOtpAuthenticationMethodDetails>) =>
  form.current().userOtpAuthenticationMethod?.type;

/** Apps on the phones of users, which show the codes for their logins. */
export const otpMethodScreen = entityScreen({
  entityName: 'UserOtpAuthenticationMethod',
  iconCssClass: 'icon-qr',
  service: UserOtpAuthenticationMethodClientService,
  fields: otpFields,
  details: {
    service: UserOtpAuthenticationMethodDetailsClientService,
    fields: describeFields(
      UserOtpAuthenticationMethodDetails,
      lists,
      { userOtpAuthenticationMethod: FieldTypes.InlineNotNull(otpFields) },
      { orderFields: otpFields.orderFields },
    ),
  },
  columns: [{ field: 'userId', orderField: `${userOrder},name` }, 'name', 'type', 'active'],
  filter: {} as SecondFactorFilter,
  request: ({ userId, type }) => UserOtpAuthenticationMethodRequest.of({ userId, otpType: type }),
  form: [
    {
      visible: (form) => form.showsOne(),
      fields: ['userOtpAuthenticationMethod.active', ActivateMethodComponent],
    },
    {
      fields: [
        {
          field: 'userOtpAuthenticationMethod.userId',
          disabled: isOld,
          visible: (form) =>
            !form.multiselect() && (isOld(form) || !form.base().userOtpAuthenticationMethod?.userId),
        },
        { field: 'userOtpAuthenticationMethod.type', disabled: () => true },
        { field: 'userOtpAuthenticationMethod.name', visible: (form) => !form.multiselect() },
      ],
    },
    {
      titleKey: 'userOtpAuthenticationMethod.codes',
      fields: [
        'userOtpAuthenticationMethod.codeLength',
        {
          field: 'userOtpAuthenticationMethod.timePeriodSeconds',
          visible: (form) => typeOf(form) === 'TOTP',
        },
        { field: 'userOtpAuthenticationMethod.hotpCounter', visible: (form) => typeOf(form) === 'HOTP' },
        {
          field: 'userOtpAuthenticationMethod.discrepancy',
          labelDescriptionKey: 'userOtpAuthenticationMethod.discrepancy.hint',
        },
        {
          field: 'userOtpAuthenticationMethod.hashFunction',
          options: (form) => {
            const { supportedHashMethods = [], userOtpAuthenticationMethod: method } = form.current();
            const names = new Set([...supportedHashMethods, method?.hashFunction]);
            return [...names].flatMap((name) => (name ? { value: name, label: name } : []));
          },
        },
      ],
    },
  ],
  newInstance: (_, { userId = 0, type = 'TOTP' }) =>
    UserOtpAuthenticationMethodDetails.of({
      userOtpAuthenticationMethod: UserOtpAuthenticationMethod.of({ userId, type }),
    }),
  kindOf: ({ userOtpAuthenticationMethod: method }) =>
    method?.type === 'HOTP' ? 'userOtpAuthenticationMethod.type.HOTP' : 'entity.UserOtpAuthenticationMethod',
  titleOf: ({ userOtpAuthenticationMethod: method }) => method?.name,
});

const emailFields = describeFields(
  UserEmailAuthenticationMethod,
  lists,
  {
    id: key,
    userId: unique(LookupNotNull(User), 'ApiDetails', 'ApiList', 'ApiWrite'),
    email: unique(
      StringNull(100, { contentType: 'Email', emptyAllowed: false }),
      'ApiDetails',
      'ApiList',
      'ApiWrite',
    ),
    active: flag,
    autoSend: field(flag, 'ApiDetails', 'ApiWrite'),
    codeLength: field(IntNotNull(), 'ApiDetails', 'ApiWrite'),
  },
  { orderFields: ['active', 'email', 'id', userOrder, `${userOrder},email`] },
);

/** Addresses to which the server sends the codes. */
export const emailMethodScreen = entityScreen({
  entityName: 'UserEmailAuthenticationMethod',
  iconCssClass: 'icon-mail',
  service: UserEmailAuthenticationMethodClientService,
  fields: emailFields,
  details: {
    // It queries and changes what the list does, in another wrapping.
    service: UserEmailAuthenticationMethodDetailsClientService as EntityService,
    fields: describeFields(
      UserEmailAuthenticationMethodDetails,
      lists,
      { userEmailAuthenticationMethod: FieldTypes.InlineNotNull(emailFields) },
      { orderFields: emailFields.orderFields },
    ),
  },
  columns: [{ field: 'userId', orderField: `${userOrder},email` }, 'email', 'active'],
  filter: {} as SecondFactorFilter,
  request: ({ userId }) => UserEmailAuthenticationMethodRequest.of({ userId }),
  form: [
    {
      visible: (form) => form.showsOne(),
      fields: ['userEmailAuthenticationMethod.active', ActivateMethodComponent],
    },
    {
      fields: [
        {
          field: 'userEmailAuthenticationMethod.userId',
          disabled: isOld,
          visible: (form) =>
            !form.multiselect() && (isOld(form) || !form.base().userEmailAuthenticationMethod?.userId),
        },
        { field: 'userEmailAuthenticationMethod.email', visible: (form) => !form.multiselect() },
        'userEmailAuthenticationMethod.codeLength',
        'userEmailAuthenticationMethod.autoSend',
      ],
    },
  ],
  newInstance: (_, { userId = 0 }) =>
    UserEmailAuthenticationMethodDetails.of({
      userEmailAuthenticationMethod: UserEmailAuthenticationMethod.of({ userId }),
    }),
  titleOf: ({ userEmailAuthenticationMethod: method }) => method?.email,
});
