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
  /** Who talked last, and how long, where others had done so before. */
  readonly agentId?: number;
  readonly agentVoiceMs?: number;
  readonly caller?: string;
}

export function countCall(call: Call): CountedCall | undefined {
  const { endTime, closedReason, target } = call;
  const way = wayOf(call);
  const { startTime, openTime } = way[0]!;
  const answered = way.flatMap(({ legs }) => legs).find(({ talked }) => talked)?.calledAs;
  const lines = way
    .flatMap(({ passedOnBy = [], target }) => [...passedOnBy, target])
    .flatMap(({ preferredDatabaseRouteId: id }) => id || []);
  const routeId = answered?.preferredDatabaseRouteId || lines.at(-1);
  // Those who stay are counted when they hang up.
  if (!endTime || !routeId || closedReason === 'Referred') return undefined;
  const rejected = closedReason === 'Busy';
  const accepted = target === voiceMail ? 'answeringMachine' : 'accepted';
  const last = way.findLast(answeredBy);
  return {
    startTime,
    routeId,
    initialRouteId: lines[0],
    ringMs: (openTime ?? endTime) - startTime,
    voiceMs: way.reduce((sum, one) => sum + talkOf(one), 0),
    end: openTime ? accepted : rejected ? 'rejected' : 'cancelled',
    agentId: last && answeredBy(last),
    agentVoiceMs: last && talkOf(last),
    caller: callerOf(way[0]!)?.phone.party.preferredNumber,
  };
}

/** One call after the other, in which somebody has talked before they were passed on. */
const wayOf = (call: Call): readonly Call[] => [...(call.before ? wayOf(call.before) : []), call];

const talkOf = ({ openTime, endTime = 0 }: Call) => (openTime ? endTime - openTime : 0);
