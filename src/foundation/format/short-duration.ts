import { numberFormat } from '../i18n/locale';

const units = [
  ['hour', 3_600_000],
  ['minute', 60_000],
  ['second', 1000],
] as const;

/** As in "6 min 12 sec": the two largest units that say something. */
export function shortDuration(msecs: number, locale: string): string {
  let rest = Math.max(0, Math.round(msecs / 1000)) * 1000;
  const parts: string[] = [];
  for (const [unit, length] of units) {
    const amount = Math.floor(rest / length);
    rest -= amount * length;
    if (!amount && !(unit === 'second' && !parts.length)) continue;
    parts.push(numberFormat(locale, { style: 'unit', unit, unitDisplay: 'short' }).format(amount));
  }
  return parts.slice(0, 2).join(' ');
}

/** As on a clock: 0:38. */
export function clockTime(msecs: number): string {
  const seconds = Math.max(0, Math.floor(msecs / 1000));
  return `${Math.floor(seconds / 60)}:${String(seconds % 60).padStart(2, '0')}`;
}
