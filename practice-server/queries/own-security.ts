/*
 * Serves second factors and known devices. The factors are two kinds of entities with the usual
 * entity paths, but updates go through a check of ownership first; a separate action sends
 * challenges and activates a method with a right code. Known devices are no entities: they are
 * computed from the current logins at each question. Times of sent challenges live in a map that
 * the action writes and the details of mail methods read.
 */
import { renderSVG } from 'uqr';
import type { Person } from '#api/messages/contacts';
import { type DaoQueryRequest, DaoQueryResponse, DaoUpdateRequest } from '#api/messages/data-access';
import type { Content } from '#api/messages/envelope';
import {
  UserAuthenticationMethodActionRequest,
  UserEmailAuthenticationForUserRequest,
  UserEmailAuthenticationForUserResponse,
} from '#api/messages/user-lists';
import {
  ResetAuthenticatedDevicesRequest,
  ResetAuthenticatedDevicesResponse,
  UserAuthenticatedDevice,
  UserAuthenticatedDeviceDetails,
  type UserAuthenticatedDeviceRequest,
  UserAuthenticatedDeviceRow,
  UserEmailAuthenticationMethod,
  UserEmailAuthenticationMethodDetails,
  UserEmailAuthenticationMethodRequest,
  UserOtpAuthenticationMethod,
  UserOtpAuthenticationMethodDetails,
  UserOtpAuthenticationMethodRequest,
} from '#api/messages/user-security';
import type { User } from '#api/messages/users';
import type { Login } from '../company/logins';
import type { EntityKind } from '../entities/kinds';
import { entityHandlers } from '../entities/paths';
import { updateEntities } from '../entities/update';
import type { Server } from '../server';
import { type Handler, Refusal, requireLogin } from './exchange';

/** Apps want one to scan; the practice server accepts its usual code anyway. */
const secret = 'JBSWY3DPEHPK3PXP';

type Method = UserOtpAuthenticationMethod | UserEmailAuthenticationMethod;

/** Second factors and known devices, as everybody sets them up for themselves, and administrators for all. */
export function ownSecurity({ company, logins, clock }: Server): [string, Handler][] {
  // When the last challenge was sent, by method id; an entry means that the challenge is still
  // open. It lives in memory, not in the store.
  const sent = new Map<number, number>();
  // Narrows a list to one user for the two requests that name a user; with any other request
  // everything matches.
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
        // The secret is shown only while the method is inactive, that is during set-up; afterwards
        // the details add nothing. The QR code holds the same secret as sharedSecret, for apps
        // that cannot scan.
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
        // Without an open challenge no fields are added, rather than a false one.
        add: ({ id }) => {
          const time = sent.get(Number(id));
          return time ? { challengeStateOpen: true, lastChallengeSendDate: new Date(time) } : {};
        },
      },
    },
  ];

  /** Also without a right to change users. */
  const changeOwn =
    (kind: EntityKind): Handler =>
    (content, { asker }) => {
      const { role, user } = requireLogin(asker).account;
      if (!(content instanceof DaoUpdateRequest)) throw new Refusal('INVALID_QUERY', 'Ask with an update.');
      // Looks at the stored owner, so an unknown id counts as not own.
      const isOwn = (id: unknown) =>
        (company.get(kind.name, id as number) as Method | undefined)?.userId === user.userId;
      // A method to be created cannot be looked up yet, so the owner named in its data decides.
      const creates = (content.updateData as Method | undefined)?.userId === user.userId;
      // One foreign id among several refuses the whole request for people who are not
      // administrators, and so do missing ids.
      const allOwn = content.requestType === 'Create' ? creates : content.ids?.every(isOwn);
      if (role !== 'admin' && !allOwn) throw new Refusal('ACCESS_DENIED', 'These are not yours.');
      return updateEntities(company, kind, undefined, content, asker);
    };

  // Answers true when a challenge was sent or the code was right, and false for a wrong code as
  // well as for a method that is unknown or somebody else's.
  const act: Handler = (content, { asker }) => {
    const { role, user } = requireLogin(asker).account;
    if (content instanceof UserEmailAuthenticationForUserRequest) return sendCodesTo(company, content);
    if (!(content instanceof UserAuthenticationMethodActionRequest))
      throw new Refusal('INVALID_QUERY', 'Name the method.');
    const { methodId, otp, sendChallenge, enteredCode = '' } = content;
    // The two kinds are stored apart, so the flag has to fit the method id.
    const kind = otp ? 'UserOtpAuthenticationMethod' : 'UserEmailAuthenticationMethod';
    const method = company.get(kind, methodId) as Method | undefined;
    if (!method || (role !== 'admin' && method.userId !== user.userId)) return false;
    const right = logins.isSecondFactor(enteredCode);
    // Sending wins over a right code in the same request: the challenge is then open again. Only a
    // right code without sending closes it, and a wrong one leaves it open.
    if (sendChallenge) sent.set(methodId, clock.now());
    else if (right) sent.delete(methodId);
    // Changes sent first, so whoever reads the details after the put finds the new state. Sending
    // alone does not activate: an inactive method with a wrong code stays inactive, and a right
    // code makes it active. An active method never becomes inactive here.
    if (sendChallenge || right)
      company.put(kind, Object.assign(method.deepCopy(), { active: method.active || right }));
    return sendChallenge || right;
  };

  // The update handlers have to come after the entity handlers, because in the map built from
  // these pairs the last one for a path counts.
  return [
    ...kinds.flatMap((kind) => entityHandlers(company, kind)),
    ...kinds.map((kind): [string, Handler] => [`${kind.path}/update`, changeOwn(kind)]),
    ['/access/userAuthenticationMethodAction/query', act],
    ...knownDevices(logins),
  ];
}

/** Gives users codes by mail; answers those who have no address. */
function sendCodesTo(
  company: Server['company'],
  { autoSend, userIds = [] }: UserEmailAuthenticationForUserRequest,
): UserEmailAuthenticationForUserResponse {
  // Goes from the user to the contact and its address; a gap anywhere on the way, even an unknown
  // user, counts as no address.
  const addressOf = (userId: number) => {
    const { personId } = (company.get('User', userId) ?? {}) as Partial<User>;
    return (company.get('Contact', personId) as Person | undefined)?.personAddress?.email;
  };
  const noEmailAddress = userIds.filter((userId) => !addressOf(userId));
  for (const userId of userIds.filter(addressOf)) {
    const email = addressOf(userId);
    // Active from the start, without the code that the action asks for.
    const method = UserEmailAuthenticationMethod.of({ userId, email, autoSend, active: true });
    company.put('UserEmailAuthenticationMethod', Object.assign(method, { id: undefined }));
  }
  return UserEmailAuthenticationForUserResponse.of({ noEmailAddress });
}

/**
 * Both paths give the same devices and differ only in the class that wraps each of them.
 */
function knownDevices(logins: Server['logins']): [string, Handler][] {
  // Nobody is refused here: what the asker may not see is left out. Somebody without administrator
  // rights who asks for another user gets an empty list with fullCount 0.
  const respond = (own: Login, content: Content | undefined, view: typeof UserAuthenticatedDeviceRow) => {
    const { request } = content as DaoQueryRequest;
    const wanted = (request ?? {}) as Partial<UserAuthenticatedDeviceRequest>;
    const { deviceIds = [], userId = own.account.user.userId } = wanted;
    const isAdmin = own.account.role === 'admin';
    const asked = logins.all().filter((login) => {
      const isOwn = login.account === own.account;
      // Given device ids outweigh the user id; with neither, the asker's own user is meant. The
      // ids are those of idOf, which reads the first eight characters of a login id as
      // hexadecimal: "0000001f" becomes 31.
      const fits = deviceIds.length ? deviceIds.includes(idOf(login)) : login.account.user.userId === userId;
      return (isAdmin || isOwn) && fits;
    });
    return DaoQueryResponse.of({
      fullCount: asked.length,
      globalAccessRight: 'Read',
      full: asked.map((login) =>
        view.of({
          currentDevice: login === own,
          userAuthenticatedDevice: UserAuthenticatedDevice.of({
            id: idOf(login),
            deviceId: idOf(login),
            userId: login.account.user.userId,
            rememberMe: login.remember,
            createdAt: new Date(login.since),
            lastLoginAt: new Date(login.since),
            lastOnlineAt: new Date(),
            lastLoginIp: '127.0.0.1',
            lastLoginClientInfo: login.client,
          }),
        }),
      ),
    });
  };
  // The content is kept for the life of the exchange, and each change of the logins answers the
  // same question anew with the full list, not with the difference.
  const watch =
    (view: typeof UserAuthenticatedDeviceRow): Handler =>
    (content, exchange) => {
      const own = requireLogin(exchange.asker);
      const answer = () => respond(own, content, view);
      // The function that on() returns stops listening; handing it to onEnd keeps ended
      // subscriptions from being called further.
      if (exchange.subscribe) exchange.onEnd(logins.onChange.on(() => exchange.answer(answer())));
      return answer();
    };
  return [
    ['/access/userAuthenticatedDevice/rowQuery', watch(UserAuthenticatedDeviceRow)],
    ['/access/userAuthenticatedDevice/details/query', watch(UserAuthenticatedDeviceDetails)],
  ];
}

/** The same for as long as somebody is logged in there. */
const idOf = ({ id }: Login) => Number.parseInt(id.slice(0, 8), 16);

/** Everybody may log out the own devices, administrators all; all else on this path is for them alone. */
export const forgetDevices =
  ({ logins }: Pick<Server, 'logins'>, others: Handler): Handler =>
  (content, exchange) => {
    // Comes before the check of the login, so other requests reach the general handler with its
    // own rules.
    if (!(content instanceof ResetAuthenticatedDevicesRequest)) return others(content, exchange);
    const own = requireLogin(exchange.asker);
    // Ids that fit no login within reach are passed over silently, and the answer is the same. The
    // asking login is spared even when its id is in the list.
    for (const login of own.account.role === 'admin' ? logins.all() : logins.loginsOf(own.account))
      if (content.ids?.includes(idOf(login)) && login !== own) logins.logout(login, true);
    return new ResetAuthenticatedDevicesResponse();
  };
