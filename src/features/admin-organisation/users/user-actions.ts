import { inject } from '@angular/core';
import { UserClientService } from '#api/clients/entities';
import type { Fields } from '#api/codec/message';
import { LoginService } from '#api/contract/login';
import { SipClient } from '#api/messages/devices';
import { GroupRoute } from '#api/messages/routes';
import {
  UserCopyClientSettings,
  UserCopyProfile,
  UserCreateAutoConfigDevice,
  UserCreateBridgeDevice,
  UserCreateInterconnectDevice,
  type UserResponse,
  UserResponseActionRequest,
} from '#api/messages/user-administration';
import { User } from '#api/messages/users';
import { VoipDomain } from '#api/messages/voip-domains';
import { deviceTypeOptions } from '#features/admin-telephony/shared/device-types';
import { mayWrite } from '#features/admin-telephony/shared/may-write';
import { ChatService } from '#features/chat/contract/chat';
import { quickBarSettings } from '#features/settings/contract/quick-bar-settings';
import type { ActionField, AnyEntity, EntityAction } from '#ui/forms/contract/entity-screen';
import { FieldTypes } from '#ui/forms/contract/field-types';
import type { FormState } from '#ui/forms/contract/form-state';
import { AccessCheckerService } from '#ui/frame/contract/access-checker';
import { RightsService } from '#ui/frame/contract/rights';
import { emailCodesForAll, logOutEverywhere } from './security-actions';

type UserForm = FormState<UserResponse>;

const { BooleanNotNull: flag, LookupNotNull, StringNull } = FieldTypes;

/** Settings that can be taken over from somebody else, with the names under which the server keeps them. */
const copiedSettings = {
  sounds: 'AudioNotificationSettings.server',
  menu: 'navigation.menu',
  layouts: 'custom-layouts',
  filters: 'timeline-calls-filter',
  quickBar: quickBarSettings.shown.key,
  quickBarChat: quickBarSettings.sidebarChat.key,
  quickBarRooms: quickBarSettings.sidebarChatRooms.key,
  quickBarDashboard: quickBarSettings.sidebarDashboard.key,
} as const;

const appKeyKinds = ['deleteApiKeysCti', 'deleteApiKeysFastrel', 'deleteApiKeysOther'] as const;

/** What becomes of the profiles that a user has already. */
const ExistingProfiles = { Keep: 'Keep', Overwrite: 'Overwrite', Delete: 'Delete' } as const;

/** One request for all users of the form; the answer holds a text for each, which is empty where it went well. */
function userAction(
  name: string,
  fill: (values: AnyEntity) => Partial<Fields<UserResponseActionRequest>>,
  options: Omit<EntityAction<UserResponse>, 'labelKey' | 'run'> = {},
): EntityAction<UserResponse> {
  return {
    labelKey: `user.action.${name}`,
    confirmKey: options.fields ? undefined : `user.action.${name}.description`,
    ...options,
    async run(api, _, form, values) {
      const userIds = form.objects().map(({ user }) => user?.id ?? 0);
      const request = UserResponseActionRequest.of({ userIds, ...fill(values) });
      const answer = await new UserClientService(api).performActions(request);
      return [...(answer.userIds ?? [])].flatMap(([id, messageKey]) =>
        messageKey ? { id, messageKey } : [],
      );
    },
  };
}

const isAnyChosen = (names: readonly string[]) => (values: AnyEntity) => names.some((name) => values[name]);
const isSingle = (form: UserForm) => !form.multiselect();
const isManaged = (form: UserForm) => isSingle(form) && !!form.content().editAllowed;
const isMultiple = (form: UserForm) => form.multiselect();
const first = (form: UserForm) => form.objects()[0];

function mayClearBuddies(response: UserResponse | undefined): boolean {
  const rights = inject(RightsService);
  const isOwnCompany = response?.company?.id === inject(LoginService).user.value?.userCompanyId;
  const mayWrite =
    rights.hasRight('WriteAllUsers') || (isOwnCompany && rights.hasRight('WriteOwnCompanyUsers'));
  return mayWrite && !!response?.personAddress?.chatId;
}

const accounts: readonly ActionField[] = [
  { name: 'label', type: StringNull(100), labelKey: 'user.action.label' },
  { name: 'accountsForPersonRoutes', type: flag, labelKey: 'user.action.accountsForPersonRoutes' },
  { name: 'accountsForGroupRoutes', type: flag, labelKey: 'user.action.accountsForGroupRoutes' },
];
const groupRoutes: ActionField = {
  name: 'accountsForGroupRouteIds',
  type: FieldTypes.Set(LookupNotNull(GroupRoute)),
  labelKey: 'user.action.accountsForGroupRouteIds',
};

export const userActions: readonly EntityAction<UserResponse>[] = [
  userAction('resetPassword', () => ({ resetPassword: true }), {
    visible: isManaged,
    iconCssClass: 'icon-key',
  }),
  userAction('resetAndInvalidatePassword', () => ({ resetPassword: true, invalidateCurrentPassword: true }), {
    visible: (form) => isManaged(form) && first(form)?.user?.id !== inject(LoginService).user.value?.userId,
    iconCssClass: 'icon-lock',
  }),
  userAction('mfaDelegate', () => ({ mfaDelegate: true }), {
    visible: (form) => isSingle(form) && !!first(form)?.mfaDelegatedAllowed,
    iconCssClass: 'icon-success',
  }),
  logOutEverywhere,
  userAction('sendPvx2Invite', () => ({ sendPvx2Invite: true }), {
    visible: (form) => isManaged(form) && !!first(form)?.canSendPvx2Invite,
    // Whoever has never logged in waits for it.
    isNext: (form) => !first(form)?.user?.lastPasswordUse,
    iconCssClass: 'icon-mail',
  }),
  {
    labelKey: 'user.action.clearBuddies',
    iconCssClass: 'icon-chat',
    confirmKey: 'user.action.clearBuddies.description',
    visible: (form) =>
      isSingle(form) &&
      inject(AccessCheckerService).isEnabled('ClearBuddies') &&
      mayClearBuddies(first(form)),
    async run(_api, _ids, form) {
      await inject(ChatService).clearChatBuddies([first(form)?.personAddress?.chatId ?? '']);
      return [];
    },
  },

  emailCodesForAll,
  userAction('createPrivateAddressbooks', () => ({ createPrivateAddressbooks: true }), {
    visible: isMultiple,
    right: 'AdminOwnAddressBooks',
  }),
  userAction(
    'copyClientSettings',
    ({ templateUserId, ...chosen }) => ({
      copyClientSettings: UserCopyClientSettings.of({
        templateUserId,
        nodeNames: Object.entries(copiedSettings).flatMap(([name, node]) => (chosen[name] ? node : [])),
      }),
    }),
    {
      visible: isMultiple,
      right: 'Administrator',
      isComplete: isAnyChosen(Object.keys(copiedSettings)),
      fields: [
        { name: 'templateUserId', type: LookupNotNull(User), labelKey: 'user.action.templateUserId' },
        ...Object.keys(copiedSettings).map((name) => ({
          name,
          type: flag,
          labelKey: `user.action.setting.${name}`,
        })),
      ],
    },
  ),
  userAction(
    'copyProfiles',
    ({ existing, ...copied }) => ({
      copyProfile: UserCopyProfile.of({
        ...copied,
        overwriteExistingProfiles: existing === 'Overwrite',
        deleteExistingProfiles: existing === 'Delete',
      }),
    }),
    {
      visible: (form) => isMultiple(form) && form.objects().every((user) => user.copyProfilesAllowed),
      fields: [
        { name: 'templateUserId', type: LookupNotNull(User), labelKey: 'user.action.templateUserId' },
        { name: 'createDefaultProfiles', type: flag, labelKey: 'user.action.createDefaultProfiles' },
        {
          name: 'existing',
          type: FieldTypes.EnumNotNull(ExistingProfiles, 'user.action.existingProfiles.'),
          labelKey: 'user.action.existingProfiles',
        },
      ],
    },
  ),
  userAction('createChatUsers', ({ domainId }) => ({ createChatUsersForDomainId: domainId }), {
    visible: (form) =>
      isMultiple(form) &&
      form.objects().every(({ user }) => !user?.chatName) &&
      mayWrite(
        'User',
        form.objects().map(({ user }) => user?.id),
      ),
    right: 'Administrator',
    fields: [{ name: 'domainId', type: LookupNotNull(VoipDomain), labelKey: 'user.action.domainId' }],
  }),
  userAction('deleteApiKeys', (kinds) => kinds, {
    visible: isMultiple,
    right: 'Administrator',
    isComplete: isAnyChosen(appKeyKinds),
    fields: appKeyKinds.map((name) => ({
      name,
      type: flag,
      labelKey: `user.action.${name}`,
    })),
  }),
  userAction(
    'createAutoconfigDevices',
    (device) => ({ createAutoConfigDevice: UserCreateAutoConfigDevice.of(device) }),
    {
      visible: isMultiple,
      right: 'CreateVoipAutoconfigDevices',
      fields: [
        {
          name: 'deviceType',
          type: FieldTypes.StringNotNull(),
          labelKey: 'user.action.deviceType',
          options: (form) => deviceTypeOptions(first(form)?.deviceTypes),
        },
        ...accounts,
        groupRoutes,
        { name: 'buttonsFromGroups', type: flag, labelKey: 'user.action.buttonsFromGroups' },
        { name: 'buttonsFromProfiles', type: flag, labelKey: 'user.action.buttonsFromProfiles' },
      ],
    },
  ),
  userAction('createBridgeDevices', (device) => ({ createBridgeDevice: UserCreateBridgeDevice.of(device) }), {
    visible: isMultiple,
    right: 'AdminBridgeDevice',
    fields: [...accounts, groupRoutes],
  }),
  userAction(
    'createInterconnectDevices',
    (device) => ({ createInterconnectDevice: UserCreateInterconnectDevice.of(device) }),
    {
      visible: isMultiple,
      right: 'AdminSipClient',
      fields: [
        {
          name: 'originalSipClientId',
          type: LookupNotNull(SipClient),
          labelKey: 'user.action.originalSipClientId',
        },
        ...accounts,
        { name: 'markDnd', type: flag, labelKey: 'user.action.markDnd' },
      ],
    },
  ),
];
