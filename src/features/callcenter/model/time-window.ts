import { DateHelper } from '#foundation/contract/dates';
import { asNumber, type Json } from './read-json';

export const hourMs = 3_600_000;
export const dayMs = 24 * hourMs;

/** A part of today, or of yesterday and today, in milliseconds after midnight. */
export interface TimeWindow {
  readonly from: number;
  /** Otherwise it is yesterday. */
  readonly fromToday: boolean;
  readonly to: number;
  readonly toToday: boolean;
  /** Of whoever has set it; else that of the device. */
  readonly timeZone?: string;
}

export const wholeToday: TimeWindow = { from: 0, fromToday: true, to: dayMs, toToday: true };

export function timeWindowFromJson(json: Json): TimeWindow {
  return {
    from: asNumber(json.from),
    fromToday: json.fromToday !== false,
    to: asNumber(json.to, dayMs),
    toToday: json.toToday !== false,
    timeZone: typeof json.timeZone === 'string' && json.timeZone ? json.timeZone : undefined,
  };
}

/** Keys of texts that say what is wrong. */
export function validateCcTimeRange({ from, fromToday, to, toToday }: TimeWindow): readonly string[] {
  const errors: string[] = [];
  const add = (name: string) => errors.push(`app.callcenter.config.error.route.${name}`);
  if (!(from >= 0)) add('noFrom');
  if (!(to >= 0)) add('noTo');
  const start = fromToday ? from : from - dayMs;
  const end = toToday ? to : to - dayMs;
  if (from > 0 && to > 0 && end < start + hourMs) add('fromAfterTo');
  if (Math.abs(end - start) > dayMs) add('moreThan24h');
  return errors;
}

export interface Period {
  readonly start: number;
  readonly end: number;
}

export const localTimeZone = (): string => Intl.DateTimeFormat().resolvedOptions().timeZone;

const zoneOf = ({ timeZone }: TimeWindow) => timeZone ?? localTimeZone();

/** By the clock on the wall, so that eight o'clock stays eight o'clock on the days when clocks change. */
export function periodOf(window: TimeWindow, now: number): Period {
  const zone = zoneOf(window);
  return {
    start: timeOfDay(now, zone, window.fromToday ? 0 : -1, window.from),
    end: timeOfDay(now, zone, window.toToday ? 0 : -1, window.to),
  };
}

/** When "today" becomes another day for this window. */
export const nextMidnight = (window: TimeWindow, now: number): number => timeOfDay(now, zoneOf(window), 1, 0);

function timeOfDay(now: number, zone: string, days: number, msecs: number): number {
  const [year, month, day] = DateHelper.format(now, 'YYYY-MM-DD', zone).split('-').map(Number);
  // As if it were in Greenwich, where every day has 24 hours.
  const wanted = Date.UTC(year!, month! - 1, day! + days) + msecs;
  const guess = wanted - offsetAt(wanted, zone);
  return wanted - offsetAt(guess, zone);
}

/** How far the zone is ahead of Greenwich. */
function offsetAt(time: number, zone: string): number {
  const parts = DateHelper.format(time, 'YYYY-MM-DD-HH-mm-ss', zone).split('-').map(Number);
  const [year, month, day, hour, minute, second] = parts as [number, number, number, number, number, number];
  return Date.UTC(year, month - 1, day, hour, minute, second) - Math.floor(time / 1000) * 1000;
}
