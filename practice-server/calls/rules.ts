import type { TimedDialplan } from '#api/messages/callbacks';
import type { DialplanEntry, NumberList } from '#api/messages/numbers';
import type { Holiday } from '#api/messages/organisation';
import type { OutgoingRoute, Route } from '#api/messages/routes';
import { dayOfMoment } from '#foundation/format/days';
import type { EntityStore } from '../entities/store';
import { normalize } from './directory';

const week = [
  'dayTypeSu',
  'dayTypeMo',
  'dayTypeTu',
  'dayTypeWe',
  'dayTypeTh',
  'dayTypeFr',
  'dayTypeSa',
] as const;
type Times = Pick<
  TimedDialplan,
  (typeof week)[number] | 'dayTypeHoliday' | 'startDate' | 'endDate' | 'startTime' | 'endTime'
>;

const startOf = (day: Date) => new Date(dayOfMoment(day)).setHours(0, 0, 0, 0);
const minutesOf = (time: Date) => 60 * time.getHours() + time.getMinutes();

/** Days, dates and hours as people choose them for redirections and dial plans. */
export function appliesAt(when: Times, now: Date, company: EntityStore): boolean {
  const { startDate, endDate, startTime, endTime } = when;
  const today = startOf(now);
  const isHoliday = (company.all('Holiday') as Holiday[]).some(({ date }) => date && startOf(date) === today);
  const [from, to] = [startTime ? minutesOf(startTime) : 0, endTime ? minutesOf(endTime) : 24 * 60];
  const minutes = minutesOf(now);
  return (
    when[isHoliday ? 'dayTypeHoliday' : week[now.getDay()]!] &&
    (!startDate || startOf(startDate) <= today) &&
    (!endDate || startOf(endDate) >= today) &&
    // A night ends on the next day.
    (from <= to ? from <= minutes && minutes < to : from <= minutes || minutes < to)
  );
}

const inFull = (number: string) => normalize(number).replace(/^00/, '+').replace(/^0/, '+49');

/** How much of a number is in one of these lines, where "+49 221*" means all that begin so. */
function fitOf(number: string, lines: string): number {
  const fits = lines.split('\n').map((line) => {
    const [wanted, own] = [inFull(line), inFull(number)];
    return (line.trim().endsWith('*') ? own.startsWith(wanted) : own === wanted) ? wanted.length : 0;
  });
  return Math.max(...fits);
}

export const isAmong = (number: string, lines: string): boolean => fitOf(number, lines) > 0;

/** Lines turn away whoever stands in one of their lists, or in those that these go by. */
export function isTurnedAway(number: string, { blockListIds = [] }: Route, company: EntityStore): boolean {
  const ids = new Set(blockListIds);
  for (const id of ids) {
    const { plaintextNumbers = '', parentsIds = [] } = (company.get('NumberList', id) ??
      {}) as Partial<NumberList>;
    if (isAmong(number, plaintextNumbers)) return true;
    for (const parent of parentsIds) if (parent) ids.add(parent);
  }
  return false;
}

/** What becomes of a dialled number by the dial plan of the line that leads outside; the rule that fits best goes first. */
export function replaceDialled(dialled: string, now: Date, company: EntityStore): string {
  const line = (company.all('Route') as OutgoingRoute[]).find(({ defaultRoute }) => defaultRoute);
  const plan = line?.timedDialplans?.find((one) => appliesAt(one, now, company));
  const rules = (company.all('DialplanEntry') as DialplanEntry[])
    .filter(({ dialplanId }) => dialplanId === plan?.dialplanId)
    .map((rule) => ({ ...rule, fit: fitOf(dialled, rule.plaintextDestinations ?? '') }))
    .filter(({ fit }) => fit)
    .sort((a, b) => b.fit - a.fit);
  let number = dialled;
  for (const { matches, replace = '', finished } of rules) {
    if (matches || replace) number = inFull(number).replace(patternOf(matches || '^.*$'), replace);
    if (finished) break;
  }
  return number;
}

/** What is no pattern fits nothing. */
function patternOf(text: string): RegExp {
  try {
    return new RegExp(text);
  } catch {
    return /(?!)/;
  }
}
