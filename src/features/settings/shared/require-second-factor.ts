import { UserClientService } from '#api/clients/entities';
import type { ApiClientService } from '#api/contract/api-client';
import { DaoUpdateRequest } from '#api/contract/entities';
import { UserRequest, UserResponse } from '#api/messages/user-administration';
import { User } from '#api/messages/users';
import { RejectionReason } from '#foundation/contract/errors';

/** Decides whether a login of the user needs more than the password; what comes of it arrives with the user. */
export async function requireSecondFactor(
  api: ApiClientService,
  userId: number,
  requireMultiFactorAuthentication: boolean,
  titleKey: string,
): Promise<void> {
  const answer = await new UserClientService(api).update(
    DaoUpdateRequest.of({
      requestType: 'Update',
      ids: [userId],
      request: UserRequest.of({}),
      updateData: UserResponse.of({ user: User.of({ id: userId, requireMultiFactorAuthentication }) }),
      updateFields: ['requireMultiFactorAuthentication'],
    }),
  );
  if (!answer.success) throw RejectionReason.from(answer.globalErrors?.errors?.[0]?.message, { titleKey });
}
