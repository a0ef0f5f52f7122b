import { map, type Observable } from 'rxjs';
import type { HistoryCall } from '#api/messages/call-history';
import { PhonenumberHelper } from '#foundation/contract/phone-numbers';
import { observeRecentCalls } from '../recent-calls';

/** A number that the user has called. */
export interface RedialEntry {
  readonly number: string;
  readonly displayValue: string;
  readonly personId: number;
  readonly companyId: number;
}

/** Whom the user has called last, each number once, however it was written. */
export const observeRedials = (client: Parameters<typeof observeRecentCalls>[0]): Observable<RedialEntry[]> =>
  observeRecentCalls(client, 'FromMe').pipe(map(listRedials));

function listRedials(calls: readonly HistoryCall[]): RedialEntry[] {
  const redials = new Map<string, RedialEntry>();
  for (const call of calls) {
    const target = call.targetParticipants?.[0];
    const number = call.dialedNumber || target?.internalNumber || target?.externalNumber;
    const key = PhonenumberHelper.normalizeNumber(number) ?? number;
    if (!number || !key || redials.has(key)) continue;
    redials.set(key, {
      number,
      displayValue: target?.displayName || call.dialedNumberBeautified || number,
      personId: target?.personIds?.[0] ?? 0,
      companyId: target?.companyIds?.[0] ?? 0,
    });
  }
  return [...redials.values()];
}
