import type { DaoUpdateRequest } from '#api/messages/data-access';
import { UserRequest, type UserResponse } from '#api/messages/user-administration';
import { Settings } from '#api/messages/users';
import type { FormState } from '#ui/forms/contract/form-state';
import type { UserSecrets } from './user-fields';

export type MfaFilter = 'Yes' | 'No' | 'Email';

export interface UserFilter {
  readonly companyIds?: number[];
  readonly roleIds?: number[];
  readonly groupIds?: number[];
  readonly locationIds?: number[];
  readonly companyNumberStartsWith?: string;
  readonly withEmployee?: boolean;
  readonly banned?: boolean;
  readonly approved?: boolean;
  readonly mail?: boolean;
  readonly unpersonalized?: boolean;
  readonly test?: boolean;
  readonly groupAffiliation?: boolean;
  readonly mfaFilter?: MfaFilter;
  /** The person that a new user belongs to. */
  readonly createForPersonId?: number;
}

export function userRequest(
  { createForPersonId, mfaFilter, ...filter }: UserFilter,
  forForm: boolean,
): UserRequest {
  return UserRequest.of({
    ...filter,
    mfaActive: mfaFilter === 'Yes' || (mfaFilter === 'No' ? false : undefined),
    mfaEmailActive: mfaFilter === 'Email' || undefined,
    withPersonRouteQuickdials: true,
    queryUserMfaFields: forForm,
    createForPersonId: createForPersonId && createForPersonId > 0 ? createForPersonId : undefined,
  });
}

const repeated = ['oldPassword', 'newPasswordRepeated', 'newMailPasswordRepeated', 'keepOtherDevices'];

/** Passwords travel in the request, and the PIN at its place in the settings. */
export function sendSecrets(request: DaoUpdateRequest, form: FormState<UserResponse>): void {
  const fields = request.updateFields ?? [];
  const { keepOtherDevices, newMailPassword, newPassword, newPin, oldPassword } =
    form.current() as unknown as UserSecrets;
  const isNew = request.requestType === 'Create';
  const sent = UserRequest.of({ createForPersonId: isNew ? form.current().user?.personId : undefined });
  if (fields.includes('newPassword')) {
    sent.newPassword = newPassword;
    sent.oldPassword = oldPassword;
    sent.resetOtherDevicesWithPasswordChange = !keepOtherDevices;
  }
  if (fields.includes('newMailPassword')) sent.newMailPassword = newMailPassword;
  const { user } = request.updateData as UserResponse;
  if (fields.includes('newPin') && user)
    user.settings = Object.assign(user.settings ?? new Settings(), { pin: newPin });
  const data = request.updateData as unknown as Record<string, unknown>;
  for (const name of [...repeated, 'newPassword', 'newMailPassword', 'newPin']) delete data[name];
  request.request = sent;
  request.updateFields = fields
    .filter((name) => !repeated.includes(name))
    .map((name) => (name === 'newPin' ? 'user.settings.pin' : name));
}
