import { map, type Observable } from 'rxjs';
import type { HistoryCall } from '#api/messages/call-history';
import { observeRecentCalls } from '../recent-calls';

/** A number that the user has called. */
export interface RedialEntry {
  readonly number: string;
  readonly displayValue: string;
  readonly personId: number;
  readonly companyId: number;
}

/** Whom the user has called last, each number once. */
export const observeRedials = (client: Parameters<typeof observeRecentCalls>[0]): Observable<RedialEntry[]> =>
  observeRecentCalls(client, 'FromMe').pipe(map(listRedials));

function listRedials(calls: readonly HistoryCall[]): RedialEntry[] {
  const redials = new Map<string, RedialEntry>();
  for (const call of calls) {
    const target = call.targetParticipants?.[0];
    const number = call.dialedNumber || target?.internalNumber || target?.externalNumber;
    if (!number || redials.has(number)) continue;
    redials.set(number, {
      number,
      displayValue: target?.displayName || call.dialedNumberBeautified || number,
      personId: target?.personIds?.[0] ?? 0,
      companyId: target?.companyIds?.[0] ?? 0,
    });
  }
  return [...redials.values()];
}
