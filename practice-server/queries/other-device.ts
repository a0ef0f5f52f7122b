/*
 * Lets a device log in with the help of another that is logged in already. The new device asks
 * first and gets a random id, while its exchange stays open as a subscription. The other device
 * names that id to see who is waiting, and then approves or declines, which ends the waiting
 * exchange with the outcome.
 */
import { randomUUID } from 'node:crypto';
import {
  ThirdPartyLoginAuthenticateDeviceQueryContent,
  ThirdPartyLoginDeclineDeviceQueryContent,
  ThirdPartyLoginFinishedContent,
  ThirdPartyLoginGetDeviceInfoQueryContent,
  ThirdPartyLoginGetDeviceInfoResponseContent,
  ThirdPartyLoginQueryContent,
  ThirdPartyLoginResponseContent,
} from '#api/messages/login-flow';
import type { Server } from '../server';
import { type Exchange, type Handler, Refusal, requireLogin } from './exchange';

interface Waiting {
  readonly exchange: Exchange;
  readonly since: number;
}

/** A device without a login waits here until one where somebody is logged in lets it in. */
export function otherDevice(server: Server): Handler {
  // Holds just the open exchanges; an entry goes when its exchange ends, for whatever reason.
  const waiting = new Map<string, Waiting>();

  const take = (loginUuid: string | undefined): Waiting => {
    const found = waiting.get(loginUuid ?? '');
    if (!found) throw new Refusal('UNKNOWN_LOGIN', 'This login is no longer waiting.');
    return found;
  };
  // Finishing runs the clean-up that removes the entry, so a second decision on the same id gets
  // UNKNOWN_LOGIN. The deciding device itself is answered without content.
  const finish = (loginUuid: string | undefined, outcome: ThirdPartyLoginFinishedContent) => {
    take(loginUuid).exchange.finish(outcome);
    return undefined;
  };

  return (content, exchange) => {
    if (content instanceof ThirdPartyLoginQueryContent) {
      const loginUuid = randomUUID();
      waiting.set(loginUuid, { exchange, since: server.clock.now() });
      // Without a subscription the exchange would end right after the id is answered, and the
      // entry would be gone before anybody could approve it.
      exchange.onEnd(() => waiting.delete(loginUuid));
      return ThirdPartyLoginResponseContent.of({ loginUuid });
    }
    // Must stay below the first branch, since a waiting device has no login yet.
    const login = requireLogin(exchange.asker);
    if (content instanceof ThirdPartyLoginGetDeviceInfoQueryContent) {
      const { since, exchange: other } = take(content.loginUuid);
      return ThirdPartyLoginGetDeviceInfoResponseContent.of({
        clientInfo: other.asker.clientInfo,
        clientIp: '127.0.0.1',
        timestamp: since,
      });
    }
    if (content instanceof ThirdPartyLoginAuthenticateDeviceQueryContent) {
      const { userName } = login.account.user;
      const oneTimePassword = server.logins.createOneTimePassword(login.account);
      return finish(
        content.loginUuid,
        ThirdPartyLoginFinishedContent.of({ success: true, loginName: userName, oneTimePassword }),
      );
    }
    if (content instanceof ThirdPartyLoginDeclineDeviceQueryContent) {
      return finish(content.loginUuid, ThirdPartyLoginFinishedContent.of({ errorKey: 'DECLINED' }));
    }
    throw new Refusal('INVALID_QUERY', 'This is no question about a login.');
  };
}
