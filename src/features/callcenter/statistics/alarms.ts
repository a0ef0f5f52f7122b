/*
 * Compares the figures of each line with thresholds and keeps a log of what went wrong.
 * checkAlarms takes the previous log and returns the next, so the caller has to keep the result
 * and pass it in again. An unresolved entry stands for a state that lasts and stops a second entry
 * for the same rule and line. clearAlarms hides such entries instead of dropping them, for that
 * reason.
 */
import type { AlarmThresholds } from '../model/items';
import { serviceLevelOf, serviceQualityOf } from './custom-counts';
import { missedCallsRatio } from './figures';
import { type RouteStats, waitingSince } from './route-stats';

/**
 * minCalls is no rule of its own; it decides whether a line is checked at all.
 */
export type AlarmRule = Exclude<keyof AlarmThresholds, 'minCalls'>;

export interface AlarmLogEntry {
  readonly rule: AlarmRule;
  readonly routeId: number;
  readonly value: number;
  readonly threshold: number;
  readonly timestamp: number;
  /** The line is fine again; until then the rule stays silent there. */
  readonly resolved: boolean;
  /** Somebody has cleared the list, though it is still so. */
  readonly cleared?: boolean;
}

interface Rule {
  readonly better: 'higher' | 'lower';
  readonly unit: '%' | 's';
  readonly measure: (route: RouteStats, now: number) => number | undefined;
}

export const alarmRules: Readonly<Record<AlarmRule, Rule>> = {
  serviceLevel: { better: 'higher', unit: '%', measure: ({ counts }) => serviceLevelOf(counts) },
  serviceQuality: { better: 'higher', unit: '%', measure: ({ counts }) => serviceQualityOf(counts) },
  missedRatio: { better: 'lower', unit: '%', measure: ({ figures }) => figures && missedCallsRatio(figures) },
  avgRingDuration: {
    better: 'lower',
    unit: 's',
    // Compared after rounding: with a threshold of 20, an average of 20,400 ms is 20 and fine,
    // 20,500 ms is 21 and an alarm.
    measure: ({ figures }) => figures && Math.round(figures.avgRingDurationMsForType / 1000),
  },
  longestWaitingCall: {
    better: 'lower',
    unit: 's',
    measure: (route, now) => {
      const since = waitingSince(route);
      // Nobody waiting counts as 0 seconds, so an open alarm is resolved once the last waiting
      // call is gone.
      return since ? Math.round((now - since) / 1000) : 0;
    },
  },
};

type Log = readonly AlarmLogEntry[];

const longestLog = 100;

/** The log after a look at all lines, the newest entry first; the same one when nothing has happened. */
export function checkAlarms(
  log: Log,
  routes: readonly RouteStats[],
  thresholds: AlarmThresholds,
  now: number,
): Log {
  const present = new Set(routes.map(({ routeId }) => routeId));
  // Lines that are gone never come up in the loop below, so their entries are resolved here.
  let next = resolve(log, ({ routeId }) => !present.has(routeId));
  for (const route of routes) {
    // A line without figures has 0 calls and is skipped even if minCalls is 0. Its open entries
    // stay as they are.
    const { count = 0 } = route.figures ?? {};
    // A few calls say nothing about a day.
    if (!count || count < thresholds.minCalls) continue;
    for (const [name, { better, measure }] of Object.entries(alarmRules)) {
      const rule = name as AlarmRule;
      const [threshold, value] = [thresholds[rule], measure(route, now)];
      // A threshold of 0 switches a rule off, and an undefined value says nothing; both count as
      // fine and resolve an open entry. So does a value equal to the threshold.
      const isWrong =
        threshold > 0 && value !== undefined && (better === 'higher' ? value < threshold : value > threshold);
      const isMeant = (entry: AlarmLogEntry) => entry.rule === rule && entry.routeId === route.routeId;
      if (!isWrong) next = resolve(next, isMeant);
      else if (!next.some((entry) => isMeant(entry) && !entry.resolved)) {
        // Value and threshold are those of the first moment; they aren't updated while the alarm
        // lasts.
        const entry = { rule, routeId: route.routeId, value, threshold, timestamp: now, resolved: false };
        next = [entry, ...next];
      }
    }
  }
  // Only resolved entries beyond the limit go. Dropping an open one would report it anew at the
  // next check, so the log may stay longer than 100.
  return next.length > longestLog ? next.filter(({ resolved }, at) => !resolved || at < longestLog) : next;
}

function resolve(log: Log, isMeant: (entry: AlarmLogEntry) => boolean): Log {
  const isOver = (entry: AlarmLogEntry) => !entry.resolved && isMeant(entry);
  // Returning the same array lets callers see by identity that nothing has changed.
  if (!log.some(isOver)) return log;
  // A cleared entry disappears when it is over, as it was already put away; any other stays in the
  // list as resolved.
  return log.flatMap((entry) =>
    isOver(entry) ? (entry.cleared ? [] : { ...entry, resolved: true }) : entry,
  );
}

/** What still is wrong is remembered, so that it isn't told anew. */
export const clearAlarms = (log: Log): Log =>
  log.flatMap((entry) => (entry.resolved ? [] : { ...entry, cleared: true }));
