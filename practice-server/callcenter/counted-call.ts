import type { Call } from '../calls/call';

/** What the statistics keep of a call. */
export interface CountedCall {
  readonly startTime: number;
  readonly routeId: number;
  readonly ringMs: number;
  /** 0 when nobody answered. */
  readonly voiceMs: number;
  readonly end: 'accepted' | 'cancelled' | 'rejected' | 'answeringMachine' | 'other';
  /** Who talked. */
  readonly agentId?: number;
  readonly caller?: string;
}

export function countCall(call: Call): CountedCall | undefined {
  const { startTime, openTime, endTime, closedReason, target, legs } = call;
  if (!endTime || !target.preferredDatabaseRouteId) return undefined;
  const caller = legs.find(({ side }) => side === 'caller');
  const rejected = closedReason === 'Busy';
  return {
    startTime,
    routeId: target.preferredDatabaseRouteId,
    ringMs: (openTime ?? endTime) - startTime,
    voiceMs: openTime ? endTime - openTime : 0,
    end: openTime ? 'accepted' : rejected ? 'rejected' : 'cancelled',
    agentId: openTime ? legs.findLast(({ side }) => side === 'called')?.phone.personId : undefined,
    caller: caller?.phone.party.preferredNumber,
  };
}
