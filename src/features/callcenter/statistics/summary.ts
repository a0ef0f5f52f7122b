import { type CustomCountResults, serviceLevelOf, serviceQualityOf } from './custom-counts';
import {
  acceptedCalls,
  durationText,
  type Figures,
  mergeFigures,
  missedCalls,
  missedCallsRatio,
  percentText,
} from './figures';
import { type RouteStats, waitingSince } from './route-stats';

/** Several lines as if they were one. Durations are in milliseconds. */
export function summarize(routes: readonly RouteStats[]) {
  const known = routes.flatMap(({ figures }) => figures ?? []);
  const live = routes.flatMap((route) => route.live ?? []);
  const waiting = live.reduce((sum, { incomingRingingCalls }) => sum + incomingRingingCalls, 0);
  const counts = addCounts(routes.map((route) => route.counts));
  const starts = routes.flatMap((route) => waitingSince(route) ?? []);
  return {
    /** Nobody waits only when all lines have said so. */
    waiting: waiting || live.length === routes.length ? waiting : undefined,
    longestWaitingCallStart: starts.length ? Math.min(...starts) : undefined,
    figures: known.length ? mergeFigures(known) : undefined,
    serviceLevel: serviceLevelOf(counts),
    serviceQuality: serviceQualityOf(counts),
  };
}

function addCounts(all: readonly CustomCountResults[]): CustomCountResults {
  const sums: Record<string, number> = {};
  for (const [name, value] of all.flatMap((counts) => Object.entries(counts)))
    sums[name] = (sums[name] ?? 0) + value;
  return sums;
}

const measures = {
  accepted: acceptedCalls,
  missed: missedCalls,
  missedRatio: (figures: Figures) => missedCallsRatio(figures) ?? 0,
  'avg.ring': (figures: Figures) => figures.avgRingDurationMs,
  'avg.voice': (figures: Figures) => figures.avgVoiceDurationMs,
  'max.ring': (figures: Figures) => figures.maxRingDurationMs,
  'max.voice': (figures: Figures) => figures.maxVoiceDurationMs,
} as const;

export type Measure = keyof typeof measures;
const longest = 5;

const textOf = (measure: Measure, value: number) =>
  measure === 'missedRatio'
    ? percentText(value)
    : measure.includes('.')
      ? durationText(value)
      : String(value);

/** The lines that stand out most; those without a call are no news. */
export function topRoutes(routes: readonly RouteStats[], measure: Measure) {
  return routes
    .map(({ routeId, figures }) => ({ routeId, value: figures ? measures[measure](figures) : 0 }))
    .filter(({ value }) => value > 0)
    .sort((a, b) => b.value - a.value)
    .slice(0, longest)
    .map(({ routeId, value }) => ({ routeId, text: textOf(measure, value) }));
}
