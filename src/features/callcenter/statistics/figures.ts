import type { Data } from '#api/contract/messages';
import { VoipCallRecentStats } from '#api/messages/call-statistics';
import { NumberFormatHelper } from '#foundation/format/numbers';
import { clockTime } from '#foundation/format/short-duration';
import type { StatArrayType } from '../model/items';

/** The calls of one line or person within a time window, as the server counts them. */
export type Figures = Data<VoipCallRecentStats>;

export const noFigures: Figures = VoipCallRecentStats.of({});

/** Whole percents; nothing when there is nothing to compare with. */
export function percent(part: number, whole: number): number | undefined {
  if (!(whole > 0)) return undefined;
  return Math.min(100, Math.max(0, Math.round((part / whole) * 100)));
}

export const percentText = (value: number | undefined): string =>
  NumberFormatHelper.formatPercent(value, '–');

export const missedCalls = (figures: Figures): number =>
  figures.cancelledCalls + figures.rejectedCalls + figures.answeringMachineCalls + figures.otherMissedCalls;

/** A call that still rings may be counted before anybody knows how it ends. */
export const acceptedCalls = (figures: Figures): number => Math.max(0, figures.count - missedCalls(figures));

export const acceptedCallsRatio = (figures: Figures) => percent(acceptedCalls(figures), figures.count);
export const missedCallsRatio = (figures: Figures) => percent(missedCalls(figures), figures.count);

/** As on a clock, and rounded as in charts and lists; nothing where there was no call that could have lasted. */
export const durationText = (msecs: number, calls?: number): string =>
  calls === 0 ? '–' : clockTime(Math.round(msecs / 1000) * 1000);

type Slices = readonly number[];

const sum = (...lists: readonly (Slices | undefined)[]): Slices => {
  const length = Math.max(...lists.map((list) => list?.length ?? 0));
  return Array.from({ length }, (_, at) => lists.reduce((total, list) => total + (list?.[at] ?? 0), 0));
};

const missedSlices = (figures: Figures) =>
  sum(
    figures.cancelledCallsSlices,
    figures.rejectedCallsSlices,
    figures.answeringMachineCallsSlices,
    figures.otherMissedCallsSlices,
  );

export function acceptedSlices(figures: Figures): Slices {
  const missed = missedSlices(figures);
  return (figures.countSlices ?? []).map((count, at) => Math.max(0, count - (missed[at] ?? 0)));
}

const slices: { readonly [Type in StatArrayType]: (figures: Figures) => Slices | undefined } = {
  AvgRingDurationForType: (figures) => figures.avgRingDurationForTypeMsSlices,
  AvgRingDuration: (figures) => figures.avgRingDurationMsSlices,
  MaxRingDuration: (figures) => figures.maxRingDurationMsSlices,
  MaxRingDurationForType: (figures) => figures.maxRingDurationForTypeMsSlices,
  MaxVoiceDuration: (figures) => figures.maxVoiceDurationMsSlices,
  AvgVoiceDuration: (figures) => figures.avgVoiceDurationMsSlices,
  CancelledCalls: (figures) => figures.cancelledCallsSlices,
  TotalCalls: (figures) => figures.countSlices,
  EndedCalls: (figures) => figures.rejectedCallsSlices,
  AcceptedCalls: acceptedSlices,
  MissedCalls: missedSlices,
  ToExternal: (figures) => figures.toExternalSlices,
};

/** One value for each slice of time, the oldest first. */
export const slicesOf = (figures: Figures, type: StatArrayType): Slices => slices[type](figures) ?? [];

export const isDuration = (type: StatArrayType): boolean => type.includes('Duration');

type Mean = (parts: readonly { readonly value: number; readonly calls: number }[]) => number;

/** Counts each line by its calls, or one short call would weigh as much as a busy day. */
const weightedMean: Mean = (parts) => {
  const calls = parts.reduce((total, part) => total + part.calls, 0);
  return Math.round(parts.reduce((total, part) => total + part.value * part.calls, 0) / (calls || 1));
};

/** Counts all lines with calls alike, as servers do in their own statistics of people. */
export const plainMean: Mean = (parts) =>
  weightedMean(parts.map(({ value, calls }) => ({ value, calls: Math.min(calls, 1) })));

/** The figures of several lines as one; slices are left out, as lines may count other times. */
export function mergeFigures(all: readonly Figures[], meanOf: Mean = weightedMean): Figures {
  if (all.length === 1) return all[0]!;
  const total = (read: (figures: Figures) => number) => all.reduce((value, one) => value + read(one), 0);
  const largest = (read: (figures: Figures) => number) => Math.max(0, ...all.map(read));
  const mean = (read: (figures: Figures) => number, calls: (figures: Figures) => number) =>
    meanOf(all.map((figures) => ({ value: read(figures), calls: calls(figures) })));
  return VoipCallRecentStats.of({
    count: total(({ count }) => count),
    cancelledCalls: total(({ cancelledCalls }) => cancelledCalls),
    rejectedCalls: total(({ rejectedCalls }) => rejectedCalls),
    answeringMachineCalls: total(({ answeringMachineCalls }) => answeringMachineCalls),
    otherMissedCalls: total(({ otherMissedCalls }) => otherMissedCalls),
    toExternal: total(({ toExternal }) => toExternal),
    repeatedCallers: total(({ repeatedCallers }) => repeatedCallers),
    avgRingDurationMs: mean(
      ({ avgRingDurationMs }) => avgRingDurationMs,
      ({ count }) => count,
    ),
    avgRingDurationMsForType: mean(
      ({ avgRingDurationMsForType }) => avgRingDurationMsForType,
      ({ count }) => count,
    ),
    avgVoiceDurationMs: mean(({ avgVoiceDurationMs }) => avgVoiceDurationMs, acceptedCalls),
    maxRingDurationMs: largest(({ maxRingDurationMs }) => maxRingDurationMs),
    maxRingDurationMsForType: largest(({ maxRingDurationMsForType }) => maxRingDurationMsForType),
    maxVoiceDurationMs: largest(({ maxVoiceDurationMs }) => maxVoiceDurationMs),
  });
}
