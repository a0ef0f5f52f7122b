/*
 * Shows a person those of their logins that still wait for a second factor, and lets them accept
 * or decline each. Subscribing answers at once with the full list and then pushes single changes
 * heard through logins.onChange. Resolving looks among the same person's logins and either
 * completes the waiting one or ends it.
 */
import {
  MfaNotification,
  MfaNotificationResolveQueryContent,
  MfaNotificationResolveResponseContent,
  MfaNotificationSubscribeResponseContent,
  ResolvedMfaNotification,
} from '#api/messages/login-flow';
import type { Login } from '../company/logins';
import type { Server } from '../server';
import { type Handler, Refusal, requireLogin } from './exchange';

/** Whoever is logged in can let in another device of theirs in place of its second factor. */
export function approvals({ logins }: Server): [string, Handler][] {
  const describe = ({ id, client, since }: Login) => ({
    uuid: id,
    insecureUuid: id,
    remoteIp: '127.0.0.1',
    userAgent: client,
    createdFormatted: new Date(since).toLocaleTimeString('de', { timeStyle: 'short' }),
  });
  // Listening, listing and resolving all have to go through this, or they would disagree about
  // whose login it is.
  const personOf = ({ account, original }: Login) => original ?? account;

  const subscribe: Handler = (_, exchange) => {
    const person = personOf(requireLogin(exchange.asker));
    const mfaEnabled = person.secondFactors.length > 0;
    // The logins this subscriber has heard of; only for these is an outcome pushed.
    const told = new Set<Login>();
    const tell = (waiting: readonly Login[], fullList: boolean) => {
      for (const login of waiting) told.add(login);
      const newNotifications = waiting.map((login) => MfaNotification.of(describe(login)));
      return MfaNotificationSubscribeResponseContent.of({ fullList, mfaEnabled, newNotifications });
    };

    const stop = logins.onChange.on((login) => {
      if (personOf(login) !== person) return;
      // Looked up afresh, because the outcome shows in what is left: a login that is gone was
      // declined, one still there without a missing factor was accepted.
      const present = logins.find(login.key);
      // The delete() below both tests and forgets, so an outcome is pushed once.
      if (present?.secondFactorMissing) exchange.answer(tell([login], false));
      else if (told.delete(login)) {
        const state = present ? 'Accepted' : 'Declined';
        const resolvedNotifications = [ResolvedMfaNotification.of({ ...describe(login), state })];
        exchange.answer(MfaNotificationSubscribeResponseContent.of({ mfaEnabled, resolvedNotifications }));
      }
    });
    // Without this the listener would outlive the subscription.
    exchange.onEnd(stop);
    return tell(
      logins.loginsOf(person).filter(({ secondFactorMissing }) => secondFactorMissing),
      true,
    );
  };

  const resolve: Handler = (content, { asker }) => {
    if (!(content instanceof MfaNotificationResolveQueryContent))
      throw new Refusal('INVALID_QUERY', 'Which login?');
    // Searches the asker's own logins only, so the id of somebody else's is simply not found.
    const waiting = logins
      .loginsOf(personOf(requireLogin(asker)))
      .find(({ id, secondFactorMissing }) => secondFactorMissing && id === content.uuid);
    if (waiting && content.accept) logins.completeSecondFactor(waiting);
    else if (waiting) logins.end(waiting);
    // Tells whether a waiting login was found, so it is true after declining as well.
    return MfaNotificationResolveResponseContent.of({ succcess: waiting !== undefined });
  };

  return [
    ['/mfa/notification/subscribe', subscribe],
    ['/mfa/notification/resolve', resolve],
  ];
}
