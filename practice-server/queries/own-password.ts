/*
 * Stands in front of the general handler for user updates and takes over those that carry a new
 * password. Rights, old password and length are checked before anything changes; the password is
 * set last, on the accounts named in a successful answer.
 */
import { DaoUpdateRequest, DaoUpdateResponse, UpdateError, UpdateErrors } from '#api/messages/data-access';
import { UserRequest } from '#api/messages/user-administration';
import { passwordRules } from '../company/accounts';
import type { Server } from '../server';
import { type Handler, Refusal, requireLogin } from './exchange';

const refusal = (message: string) =>
  DaoUpdateResponse.of({ globalErrors: UpdateErrors.of({ errors: [UpdateError.of({ message })] }) });

/** Everybody may change the own password, also without a right to change users; administrators those of others too. */
export function ownPassword({ logins }: Pick<Server, 'logins'>, others: Handler): Handler {
  return async (content, exchange) => {
    const request = content instanceof DaoUpdateRequest && content.request;
    if (!(request instanceof UserRequest && request.newPassword)) return others(content, exchange);
    const login = requireLogin(exchange.asker);
    const { ids, requestType, validateOnly } = content as DaoUpdateRequest;
    const { newPassword: password, oldPassword, resetOtherDevicesWithPasswordChange: reset } = request;
    const accountOf = (userId: unknown) => logins.accounts.find(({ user }) => user.userId === userId);
    const own = login.account;
    // For somebody with id 7, an update with no ids or with [7] is the own one and [8] is not;
    // creating a user never is.
    const isOwn = requestType !== 'Create' && (!ids?.length || ids[0] === own.user.userId);
    if (!isOwn && own.role !== 'admin')
      throw new Refusal('ACCESS_DENIED', 'Only administrators may change the passwords of others.');
    // Administrators too must give the old password for their own account, but not for others.
    if (isOwn && oldPassword !== own.password) return refusal('wrongOldPassword');
    if (password.length < (passwordRules.minChars ?? 0)) return refusal('passwordRules');
    // An own change is answered here and does not reach the general handler.
    const answer = isOwn
      ? DaoUpdateResponse.of({ success: true, ids: [own.user.userId ?? 0] })
      : ((await others(content, exchange)) as DaoUpdateResponse);
    if (validateOnly || !answer.success) return answer;
    // The ids come from the answer because a created user has none before; ids without an account
    // are skipped.
    for (const account of answer.ids?.flatMap((id) => accountOf(id) ?? []) ?? []) {
      account.password = password;
      if (!reset) continue;
      // The login that asks survives the reset.
      for (const other of logins.loginsOf(account)) if (other !== login) logins.end(other);
    }
    return answer;
  };
}
