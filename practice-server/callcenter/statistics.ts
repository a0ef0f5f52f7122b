import {
  type CustomCallCount,
  CustomCallCountResult,
  VoipCallRecentStats,
} from '#api/messages/call-statistics';
import type { CountedCall } from './counted-call';

const sliceMs = 30 * 60_000;

export interface CountedPeriod {
  readonly from: number;
  readonly to: number;
}

const mean = (values: readonly number[]) =>
  values.length ? Math.round(values.reduce((sum, value) => sum + value, 0) / values.length) : 0;
const largest = (values: readonly number[]) => Math.max(0, ...values);

function describe(calls: readonly CountedCall[]) {
  const ended = (end: CountedCall['end']) => calls.filter((call) => call.end === end).length;
  const rings = calls.map(({ ringMs }) => ringMs);
  const talks = calls.flatMap(({ voiceMs }) => voiceMs || []);
  return {
    count: calls.length,
    cancelled: ended('cancelled'),
    rejected: ended('rejected'),
    machine: ended('answeringMachine'),
    other: ended('other'),
    avgRing: mean(rings),
    maxRing: largest(rings),
    avgVoice: mean(talks),
    maxVoice: largest(talks),
  };
}

/** Counts the calls that began in the period, as a whole and by half hours. */
export function countCalls(
  id: number,
  all: readonly CountedCall[],
  { from, to }: CountedPeriod,
  now: number,
  wanted: readonly CustomCallCount[],
): VoipCallRecentStats {
  const end = Math.min(to, now);
  const calls = all.filter(({ startTime }) => startTime >= from && startTime < end);
  const slices = Array.from({ length: Math.max(0, Math.ceil((end - from) / sliceMs)) }, (_, at) => {
    const start = from + at * sliceMs;
    return describe(calls.filter(({ startTime }) => startTime >= start && startTime < start + sliceMs));
  });
  const slicesOf = (name: keyof ReturnType<typeof describe>) => slices.map((slice) => slice[name]);
  const sum = describe(calls);
  const callers = Map.groupBy(calls, ({ caller }) => caller);
  return VoipCallRecentStats.of({
    id,
    version: now,
    count: sum.count,
    cancelledCalls: sum.cancelled,
    rejectedCalls: sum.rejected,
    answeringMachineCalls: sum.machine,
    otherMissedCalls: sum.other,
    avgRingDurationMs: sum.avgRing,
    maxRingDurationMs: sum.maxRing,
    avgRingDurationMsForType: sum.avgRing,
    maxRingDurationMsForType: sum.maxRing,
    avgVoiceDurationMs: sum.avgVoice,
    maxVoiceDurationMs: sum.maxVoice,
    countSlices: slicesOf('count'),
    cancelledCallsSlices: slicesOf('cancelled'),
    rejectedCallsSlices: slicesOf('rejected'),
    answeringMachineCallsSlices: slicesOf('machine'),
    otherMissedCallsSlices: slicesOf('other'),
    avgRingDurationMsSlices: slicesOf('avgRing'),
    maxRingDurationMsSlices: slicesOf('maxRing'),
    avgRingDurationForTypeMsSlices: slicesOf('avgRing'),
    maxRingDurationForTypeMsSlices: slicesOf('maxRing'),
    avgVoiceDurationMsSlices: slicesOf('avgVoice'),
    maxVoiceDurationMsSlices: slicesOf('maxVoice'),
    sliceMs,
    fromStartDateTime: from,
    toStartDateTime: to,
    fromStartDateTimeConsidered: from,
    toStartDateTimeConsidered: to,
    repeatedCallers: [...callers].filter(([caller, own]) => caller && own.length > 1).length,
    customCallCountResults: wanted.map((customCallCount) =>
      CustomCallCountResult.of({
        customCallCount,
        result: calls.filter((call) => meets(call, customCallCount)).length,
      }),
    ),
  });
}

function meets(call: CountedCall, { accepted, missed, constraints = [] }: CustomCallCount): boolean {
  if (call.end === 'accepted' ? !accepted : !missed) return false;
  return constraints.every(({ property, operator, value }) => {
    const duration = property === 'VoiceDuration' ? call.voiceMs : call.ringMs;
    switch (operator) {
      case 'LessThan':
        return duration < value;
      case 'LessThanOrEqual':
        return duration <= value;
      case 'Equal':
        return duration === value;
      case 'GreaterThan':
        return duration > value;
      default:
        return duration >= value;
    }
  });
}
