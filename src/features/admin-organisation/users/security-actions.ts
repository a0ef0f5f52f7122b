import { inject } from '@angular/core';
import { UserClientService } from '#api/clients/entities';
import {
  UserAuthenticatedDeviceRowClientService,
  UserAuthenticationMethodActionClientService,
} from '#api/clients/user-security';
import type { ApiClientService } from '#api/contract/api-client';
import { DaoQueryRequest } from '#api/contract/entities';
import type { UserResponse } from '#api/messages/user-administration';
import { UserEmailAuthenticationForUserRequest } from '#api/messages/user-lists';
import {
  ResetAuthenticatedDevicesRequest,
  UserAuthenticatedDeviceRequest,
  UserAuthenticatedDeviceRow,
} from '#api/messages/user-security';
import type { ActionError, EntityAction } from '#ui/forms/contract/entity-screen';
import { FieldTypes } from '#ui/forms/contract/field-types';
import { AccessCheckerService } from '#ui/frame/contract/access-checker';
import { knownDeviceApp } from '../contract/apps';

const { BooleanNotNull: flag } = FieldTypes;

/** Such as after a theft. */
export const logOutEverywhere: EntityAction<UserResponse> = {
  labelKey: 'component.user-authenticated-devices',
  iconCssClass: 'icon-logout',
  confirmKey: 'component.user-authenticated-devices.description',
  visible: (form) =>
    !form.multiselect() &&
    !!form.content().editAllowed &&
    !!form.objects()[0]?.authenticatedDeviceEnabled &&
    inject(AccessCheckerService).isEnabled(knownDeviceApp),
  async run(api, ids) {
    const request = UserAuthenticatedDeviceRequest.of({ userId: Number(ids[0]) });
    const known = await new UserAuthenticatedDeviceRowClientService(api).query(
      DaoQueryRequest.of({ request }),
    );
    // All but the one that this runs on.
    const devices = (known.full ?? []).flatMap((row) =>
      row instanceof UserAuthenticatedDeviceRow && !row.currentDevice
        ? (row.userAuthenticatedDevice ?? [])
        : [],
    );
    const { errorsByDeviceId } = await new UserClientService(api).resetAuthenticatedDevices(
      ResetAuthenticatedDevicesRequest.of({ ids: devices.map(({ deviceId }) => deviceId) }),
    );
    const nameOf = (id: number) =>
      devices.find(({ deviceId }) => deviceId === id)?.lastLoginClientInfo || String(id);
    return [...(errorsByDeviceId ?? [])].map(([id, messageKey = '']) => ({
      subject: nameOf(id),
      messageKey,
    }));
  },
};

/** Gives users codes by mail, each at their own address. */
export async function createEmailCodes(
  api: ApiClientService,
  userIds: readonly number[],
  options: Partial<UserEmailAuthenticationForUserRequest>,
): Promise<readonly ActionError[]> {
  const request = UserEmailAuthenticationForUserRequest.of({ ...options, userIds: [...userIds] });
  const answer = await new UserAuthenticationMethodActionClientService(api).createEmailAuth(request);
  const because = (messageKey: string, ids: readonly (number | undefined)[] = []) =>
    ids.map((id) => ({ id, messageKey }));
  return [
    ...because('component.user-mfa.noEmailAddress', answer.noEmailAddress),
    ...because('component.user-mfa.insufficientRights', answer.insufficientRights),
  ];
}

/** How far several users have codes by mail, or may have them; nothing where none of them has any. */
export function emailCodesOf(users: readonly UserResponse[]): 'all' | 'disallowed' | 'some' | undefined {
  const haveOwn = users.map(
    ({ emailAuthMethods, personAddress }) =>
      !!emailAuthMethods?.some((method) => method?.email === personAddress?.email),
  );
  if (haveOwn.every(Boolean)) return 'all';
  if (!users.every((user) => user.writeMfaEmailAllowed)) return 'disallowed';
  return haveOwn.some(Boolean) ? 'some' : undefined;
}

export const emailCodesForAll: EntityAction<UserResponse> = {
  labelKey: 'component.user-mfa.multi.create',
  iconCssClass: 'icon-mail',
  confirmKey: 'component.user-mfa.multi.info',
  visible: (form) =>
    form.multiselect() && !['all', 'disallowed'].includes(emailCodesOf(form.objects()) ?? ''),
  fields: [
    {
      name: 'autoSend',
      labelKey: 'userEmailAuthenticationMethod.autoSend',
      type: flag,
      start: () => true,
    },
    {
      name: 'sendInfo',
      labelKey: 'component.user-mfa.multi.sendInfo',
      type: flag,
      start: () => true,
    },
    {
      name: 'resetDevices',
      labelKey: 'component.user-mfa.multi.resetDevices',
      type: flag,
      visible: (form) => form.objects().some((user) => user.authenticatedDeviceEnabled),
    },
  ],
  run: (api, ids, _, options) => createEmailCodes(api, ids.map(Number), options),
};
