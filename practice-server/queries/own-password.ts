import {
  DaoUpdateRequest,
  DaoUpdateResponse,
  UpdateError,
  UpdateErrors,
} from '../../src/api/messages/data-access';
import { UserRequest } from '../../src/api/messages/user-administration';
import { passwordRules } from '../company/accounts';
import type { Server } from '../server';
import { type Handler, requireLogin } from './exchange';

const refusal = (message: string) =>
  DaoUpdateResponse.of({ globalErrors: UpdateErrors.of({ errors: [UpdateError.of({ message })] }) });

/** Everybody may change the own password, also without a right to change users. */
export function ownPassword({ logins }: Pick<Server, 'logins'>, others: Handler): Handler {
  return (content, exchange) => {
    const request = content instanceof DaoUpdateRequest && content.request;
    if (!(request instanceof UserRequest && request.newPassword)) return others(content, exchange);
    const login = requireLogin(exchange.asker);
    const { account } = login;
    if (request.oldPassword !== account.password) return refusal('wrongOldPassword');
    if (request.newPassword.length < (passwordRules.minChars ?? 0)) return refusal('passwordRules');
    account.password = request.newPassword;
    if (request.resetOtherDevicesWithPasswordChange) {
      for (const other of logins.loginsOf(account)) if (other !== login) logins.end(other);
    }
    return DaoUpdateResponse.of({ success: true, ids: [account.user.userId ?? 0] });
  };
}
