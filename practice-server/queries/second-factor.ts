/*
 * Handles the second step of a login. Without a solution it reports an open request for the chosen
 * method; with a wrong one it says so and leaves the login as it was; with a right one it marks
 * the login as trusted, if that is wished, and completes it. Answers go out through the exchange,
 * so the handler itself returns undefined.
 */
import {
  MfaAuthenticationInvalidCodeResponseContent,
  MfaAuthenticationQueryContent,
  MfaAuthenticationResponseContentComplete,
  MfaAuthenticationSentCodeStateResponseContent,
  MfaAuthenticationSetTrustedDeviceContent,
} from '#api/messages/login-flow';
import type { Server } from '../server';
import { type Exchange, type Handler, Refusal } from './exchange';

/** The second step of a login; it is answered at once, even when the request announces more. */
export const secondFactor =
  (server: Server): Handler =>
  (content, exchange) => {
    const { login } = exchange.asker;
    if (!login || !(content instanceof MfaAuthenticationQueryContent)) {
      throw new Refusal('INVALID_QUERY', 'First the password, then its second factor.');
    }
    const { selectAuthMethodId: authMethodId, solution, trustDevice } = content;
    if (solution === undefined) {
      // The short German form has hours and minutes, such as 14:05, in the time zone of the server
      // process.
      const date = new Date(server.clock.now());
      return reply(
        exchange,
        MfaAuthenticationSentCodeStateResponseContent.of({
          authMethodId,
          requestDate: date,
          requestDateFormatted: date.toLocaleTimeString('de', { timeStyle: 'short' }),
          ip: '127.0.0.1',
          state: 'Open',
        }),
      );
    }
    if (!server.logins.isSecondFactor(solution)) {
      return reply(
        exchange,
        MfaAuthenticationInvalidCodeResponseContent.of({ errorMessage: 'Invalid code' }),
      );
    }
    if (trustDevice) server.logins.trust(login);
    // Without a subscription the exchange is finished by one content, so this additional message
    // goes to subscribers alone.
    if (exchange.subscribe)
      exchange.answer(MfaAuthenticationSetTrustedDeviceContent.of({ trustedDevice: trustDevice }));
    reply(exchange, new MfaAuthenticationResponseContentComplete());
    // The login is completed after the reply, so whatever this sets off comes later than the
    // answer.
    server.logins.completeSecondFactor(login);
    return undefined;
  };

function reply(exchange: Exchange, content: Parameters<Exchange['answer']>[0]): undefined {
  if (exchange.subscribe) exchange.answer(content);
  else exchange.finish(content);
}
