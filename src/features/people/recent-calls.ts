import { map, type Observable, scan } from 'rxjs';
import type { CallClientService } from '#api/clients/functions';
import {
  CallHistoryListRequest,
  type HistoryCall,
  type VoipCallPersonalDirectionType,
} from '#api/messages/call-history';

const mostCalls = 50;

/** The user's last calls, the latest first, told again with each new one. */
export function observeRecentCalls(
  client: Pick<CallClientService, 'api' | 'observeRequestCallHistory'>,
  directionType: VoipCallPersonalDirectionType,
): Observable<readonly HistoryCall[]> {
  const request = CallHistoryListRequest.of({ directionType, maxResults: mostCalls });
  return client.api
    .permanentSubscription(() => client.observeRequestCallHistory(request))
    .pipe(
      scan((calls, { full, updated = [], removedCallIds }) => {
        const known = full ? new Map<number, HistoryCall>() : new Map(calls);
        for (const call of [...(full ?? []), ...updated]) known.set(call.id, call);
        for (const id of removedCallIds ?? []) known.delete(id ?? 0);
        return known;
      }, new Map<number, HistoryCall>()),
      map((calls) => [...calls.values()].sort((a, b) => b.startTime - a.startTime)),
    );
}
