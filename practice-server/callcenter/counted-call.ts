import { answeredBy, type Call, callerOf } from '../calls/call';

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
  const { startTime, openTime, endTime, closedReason, target } = call;
  if (!endTime || !target.preferredDatabaseRouteId) return undefined;
  const rejected = closedReason === 'Busy';
  return {
    startTime,
    routeId: target.preferredDatabaseRouteId,
    ringMs: (openTime ?? endTime) - startTime,
    voiceMs: openTime ? endTime - openTime : 0,
    end: openTime ? 'accepted' : rejected ? 'rejected' : 'cancelled',
    agentId: answeredBy(call),
    caller: callerOf(call)?.phone.party.preferredNumber,
  };
}
