import { map, type Observable, scan } from 'rxjs';
import type { CallClientService } from '../../../api/clients/functions';
import { CallHistoryListRequest, type HistoryCall } from '../../../api/messages/call-history';

/** A number that the user has called. */
export interface Redial {
  readonly number: string;
  readonly displayValue: string;
  readonly personId: number;
  readonly companyId: number;
  readonly time: number;
}

const mostCalls = 50;

/** Whom the user has called last, each number once. */
export function observeRedials(
  client: Pick<CallClientService, 'api' | 'observeRequestCallHistory'>,
): Observable<Redial[]> {
  const request = CallHistoryListRequest.of({ directionType: 'FromMe', maxResults: mostCalls });
  return client.api
    .permanentSubscription(() => client.observeRequestCallHistory(request))
    .pipe(
      scan((calls, { full, updated = [], removedCallIds }) => {
        const known = full ? new Map<number, HistoryCall>() : new Map(calls);
        for (const call of [...(full ?? []), ...updated]) known.set(call.id, call);
        for (const id of removedCallIds ?? []) known.delete(id ?? 0);
        return known;
      }, new Map<number, HistoryCall>()),
      map((calls) => listRedials([...calls.values()])),
    );
}

function listRedials(calls: readonly HistoryCall[]): Redial[] {
  const redials = new Map<string, Redial>();
  for (const call of calls.toSorted((a, b) => b.startTime - a.startTime)) {
    const target = call.targetParticipants?.[0];
    const number = call.dialedNumber || target?.internalNumber || target?.externalNumber;
    if (!number || redials.has(number)) continue;
    redials.set(number, {
      number,
      displayValue: target?.displayName || call.dialedNumberBeautified || number,
      personId: target?.personIds?.[0] ?? 0,
      companyId: target?.companyIds?.[0] ?? 0,
      time: call.startTime,
    });
  }
  return [...redials.values()];
}
