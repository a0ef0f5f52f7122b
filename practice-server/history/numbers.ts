/*
 * Looks a number up in the directory and answers how to show it and whose it is. A number that the
 * directory does not find still gets an answer: it is External, has no name and is displayed as it
 * was asked for.
 */
import { NumberActionResolve, ResolvedPhoneNumber } from '#api/messages/active-calls';
import { type Handler, Refusal, requireLogin } from '../queries/exchange';
import type { Server } from '../server';

/** Whose number this is. */
export const resolveNumber =
  ({ calls }: Server): Handler =>
  (content, { asker }) => {
    requireLogin(asker);
    if (!(content instanceof NumberActionResolve)) throw new Refusal('INVALID_QUERY', 'Which number?');
    const { number = '' } = content;
    const party = calls.directory.find(number)?.party;
    // Normalizing keeps digits and plus signs, so '0231 55-12' becomes '02315512'. The route id is
    // 0 for whoever is not internal.
    return ResolvedPhoneNumber.of({
      numberType: party?.internal ? 'Internal' : 'External',
      resolvedNumber: number,
      normalizedNumber: number.replaceAll(/[^\d+]/g, ''),
      displayNumber: party?.internalNumber ?? party?.preferredNumber ?? number,
      displayName: party?.preferredDisplayName,
      routeId: party?.internal ? party.preferredDatabaseRouteId : 0,
      companyId: party?.companyId,
      personId: party?.personId,
    });
  };
