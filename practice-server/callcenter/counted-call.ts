import { answeredBy, type Call, callerOf } from '../calls/call';
import { voiceMail } from '../calls/directory';

/** What the statistics keep of a call. */
export interface CountedCall {
  readonly startTime: number;
  /** Where it was answered, or the last one that it came to. */
  readonly routeId: number;
  /** Where it began, if that was elsewhere. */
  readonly initialRouteId?: number;
  readonly ringMs: number;
  /** 0 when nobody answered. */
  readonly voiceMs: number;
  readonly end: 'accepted' | 'cancelled' | 'rejected' | 'answeringMachine' | 'other';
  /** Who talked. */
  readonly agentId?: number;
  readonly caller?: string;
}

export function countCall(call: Call): CountedCall | undefined {
  const { startTime, openTime, endTime, closedReason, target, passedOnBy = [], legs } = call;
  const answered = legs.find(({ talked }) => talked)?.calledAs.preferredDatabaseRouteId;
  const lines = [...passedOnBy, target].flatMap(({ preferredDatabaseRouteId: id }) => id || []);
  const routeId = answered || lines.at(-1);
  if (!endTime || !routeId) return undefined;
  const rejected = closedReason === 'Busy';
  const accepted = target === voiceMail ? 'answeringMachine' : 'accepted';
  return {
    startTime,
    routeId,
    initialRouteId: lines[0],
    ringMs: (openTime ?? endTime) - startTime,
    voiceMs: openTime ? endTime - openTime : 0,
    end: openTime ? accepted : rejected ? 'rejected' : 'cancelled',
    agentId: answeredBy(call),
    caller: callerOf(call)?.phone.party.preferredNumber,
  };
}
