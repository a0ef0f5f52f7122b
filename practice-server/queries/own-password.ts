import { DaoUpdateRequest, DaoUpdateResponse, UpdateError, UpdateErrors } from '#api/messages/data-access';
import { UserRequest } from '#api/messages/user-administration';
import { passwordRules } from '../company/accounts';
import type { Server } from '../server';
import { type Handler, Refusal, requireLogin } from './exchange';

const refusal = (message: string) =>
  DaoUpdateResponse.of({ globalErrors: UpdateErrors.of({ errors: [UpdateError.of({ message })] }) });

/** Everybody may change the own password, also without a right to change users; administrators those of others too. */
export function ownPassword({ logins }: Pick<Server, 'logins'>, others: Handler): Handler {
  return (content, exchange) => {
    const request = content instanceof DaoUpdateRequest && content.request;
    if (!(request instanceof UserRequest && request.newPassword)) return others(content, exchange);
    const login = requireLogin(exchange.asker);
    const [userId = login.account.user.userId] = (content as DaoUpdateRequest).ids ?? [];
    const account = logins.accounts.find(({ user }) => user.userId === userId);
    const isOwn = account === login.account;
    if (!account || (!isOwn && login.account.role !== 'admin'))
      throw new Refusal('ACCESS_DENIED', 'Only administrators may change the passwords of others.');
    if (isOwn && request.oldPassword !== account.password) return refusal('wrongOldPassword');
    if (request.newPassword.length < (passwordRules.minChars ?? 0)) return refusal('passwordRules');
    account.password = request.newPassword;
    if (request.resetOtherDevicesWithPasswordChange) {
      for (const other of logins.loginsOf(account)) if (other !== login) logins.end(other);
    }
    return isOwn
      ? DaoUpdateResponse.of({ success: true, ids: [account.user.userId ?? 0] })
      : others(content, exchange);
  };
}
