import { renderSVG } from 'uqr';
import type { Person } from '../../src/api/messages/contacts';
import { DaoQueryResponse, DaoUpdateRequest } from '../../src/api/messages/data-access';
import {
  UserAuthenticationMethodActionRequest,
  UserEmailAuthenticationForUserRequest,
  UserEmailAuthenticationForUserResponse,
} from '../../src/api/messages/user-lists';
import {
  ResetAuthenticatedDevicesRequest,
  ResetAuthenticatedDevicesResponse,
  UserAuthenticatedDevice,
  UserAuthenticatedDeviceRow,
  UserEmailAuthenticationMethod,
  UserEmailAuthenticationMethodDetails,
  UserEmailAuthenticationMethodRequest,
  UserOtpAuthenticationMethod,
  UserOtpAuthenticationMethodDetails,
  UserOtpAuthenticationMethodRequest,
} from '../../src/api/messages/user-security';
import type { User } from '../../src/api/messages/users';
import type { Login } from '../company/logins';
import type { EntityKind } from '../entities/kinds';
import { entityHandlers } from '../entities/paths';
import { updateEntities } from '../entities/update';
import type { Server } from '../server';
import { type Handler, Refusal, requireLogin } from './exchange';

/** Apps want one to scan; the practice server accepts its usual code anyway. */
const secret = 'JBSWY3DPEHPK3PXP';

type Method = UserOtpAuthenticationMethod | UserEmailAuthenticationMethod;

/** Second factors and known devices, as everybody sets them up for themselves. */
export function ownSecurity({ company, logins, clock }: Server): [string, Handler][] {
  const sent = new Map<number, number>();
  const matches: EntityKind['matches'] = (method, request) =>
    !(
      request instanceof UserOtpAuthenticationMethodRequest ||
      request instanceof UserEmailAuthenticationMethodRequest
    ) || request.userId === (method as Method).userId;
  const kinds: readonly EntityKind[] = [
    {
      name: 'UserOtpAuthenticationMethod',
      path: '/access/userOtpAuthenticationMethod',
      matches,
      details: {
        type: UserOtpAuthenticationMethodDetails,
        field: 'userOtpAuthenticationMethod',
        add: (method) => {
          const { name, active } = method as UserOtpAuthenticationMethod;
          const address = `otpauth://totp/${encodeURIComponent(name ?? '')}?secret=${secret}`;
          const qrCodeDataUrl = `data:image/svg+xml,${encodeURIComponent(renderSVG(address))}`;
          return active ? {} : { qrCodeDataUrl, sharedSecret: secret, supportedHashMethods: ['SHA1'] };
        },
      },
    },
    {
      name: 'UserEmailAuthenticationMethod',
      path: '/access/userEmailAuthenticationMethod',
      matches,
      details: {
        type: UserEmailAuthenticationMethodDetails,
        field: 'userEmailAuthenticationMethod',
        add: ({ id }) => {
          const time = sent.get(Number(id));
          return time ? { challengeStateOpen: true, lastChallengeSendDate: new Date(time) } : {};
        },
      },
    },
  ];

  /** Also without a right to change users; only administrators set up a factor for somebody else. */
  const changeOwn =
    (kind: EntityKind): Handler =>
    (content, { asker }) => {
      const { user, role } = requireLogin(asker).account;
      if (!(content instanceof DaoUpdateRequest)) throw new Refusal('INVALID_QUERY', 'Ask with an update.');
      const isOwn = (id: unknown) =>
        (company.get(kind.name, id as number) as Method | undefined)?.userId === user.userId;
      const creates = (content.updateData as Method | undefined)?.userId === user.userId;
      const concernsOwn = content.requestType === 'Create' ? creates : content.ids?.every(isOwn);
      if (!concernsOwn && role !== 'admin') throw new Refusal('ACCESS_DENIED', 'These are not yours.');
      return updateEntities(company, kind, undefined, content);
    };

  /** To the address that each of them has in the contacts. */
  const mailToAll = (
    { userIds = [], autoSend }: UserEmailAuthenticationForUserRequest,
    mayChange: boolean,
  ) => {
    const noEmailAddress: number[] = [];
    for (const userId of mayChange ? userIds : []) {
      const { personId } = (company.get('User', userId) as User | undefined) ?? {};
      const { email } = (company.get('Contact', personId) as Person | undefined)?.personAddress ?? {};
      const method = UserEmailAuthenticationMethod.of({ userId, email, autoSend, active: true });
      if (email) company.put('UserEmailAuthenticationMethod', method);
      else noEmailAddress.push(userId);
    }
    return UserEmailAuthenticationForUserResponse.of({
      noEmailAddress,
      insufficientRights: mayChange ? [] : userIds,
    });
  };

  const act: Handler = (content, { asker }) => {
    const { user, role } = requireLogin(asker).account;
    if (content instanceof UserEmailAuthenticationForUserRequest) return mailToAll(content, role === 'admin');
    if (!(content instanceof UserAuthenticationMethodActionRequest))
      throw new Refusal('INVALID_QUERY', 'Name the method.');
    const { methodId, otp, sendChallenge, enteredCode = '' } = content;
    const kind = otp ? 'UserOtpAuthenticationMethod' : 'UserEmailAuthenticationMethod';
    const method = company.get(kind, methodId) as Method | undefined;
    if (!method || (method.userId !== user.userId && role !== 'admin')) return false;
    const right = logins.isSecondFactor(enteredCode);
    if (sendChallenge) sent.set(methodId, clock.now());
    else if (right) sent.delete(methodId);
    if (sendChallenge || right)
      company.put(kind, Object.assign(method!.deepCopy(), { active: method!.active || right }));
    return sendChallenge || right;
  };

  return [
    ...kinds.flatMap((kind) => entityHandlers(company, kind)),
    ...kinds.map((kind): [string, Handler] => [`${kind.path}/update`, changeOwn(kind)]),
    ['/access/userAuthenticationMethodAction/query', act],
    ...knownDevices(logins),
  ];
}

function knownDevices(logins: Server['logins']): [string, Handler][] {
  const respond = (own: Login) =>
    DaoQueryResponse.of({
      full: logins.loginsOf(own.account).map((login) =>
        UserAuthenticatedDeviceRow.of({
          currentDevice: login === own,
          userAuthenticatedDevice: UserAuthenticatedDevice.of({
            id: idOf(login),
            deviceId: idOf(login),
            userId: own.account.user.userId,
            rememberMe: login.remember,
            lastLoginAt: new Date(login.since),
            lastLoginIp: '127.0.0.1',
            lastLoginClientInfo: login.client,
          }),
        }),
      ),
    });
  const watch: Handler = (_, exchange) => {
    const own = requireLogin(exchange.asker);
    if (exchange.subscribe) exchange.onEnd(logins.onChange.on(() => exchange.answer(respond(own))));
    return respond(own);
  };
  return [['/access/userAuthenticatedDevice/rowQuery', watch]];
}

/** The same for as long as somebody is logged in there. */
const idOf = ({ id }: Login) => Number.parseInt(id.slice(0, 8), 16);

/** Everybody may log out the own devices; all else on this path is for administrators. */
export const forgetDevices =
  ({ logins }: Pick<Server, 'logins'>, others: Handler): Handler =>
  (content, exchange) => {
    if (!(content instanceof ResetAuthenticatedDevicesRequest)) return others(content, exchange);
    const own = requireLogin(exchange.asker);
    for (const login of logins.loginsOf(own.account))
      if (content.ids?.includes(idOf(login)) && login !== own) logins.logout(login, true);
    return new ResetAuthenticatedDevicesResponse();
  };
