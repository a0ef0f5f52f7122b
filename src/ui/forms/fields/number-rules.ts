import { NumberFormatHelper } from '#foundation/format/numbers';
import { getLocaleSeparator } from '#foundation/i18n/locale';
import type { ValidationErrors } from '../contract/validation';
import { DurationTextHelper } from './duration-text';

/** How a number field reads, writes and limits its values. */
export interface NumberRules {
  readonly min?: number;
  readonly minExclusive?: boolean;
  readonly max?: number;
  readonly maxExclusive?: boolean;
  readonly fractionDigits?: number;
  readonly minFractionDigits?: number;
  /** The stored value is the shown one times this. */
  readonly factor: number;
  /** Shown as on a clock; the unit in which it is stored. */
  readonly duration?: 'seconds' | 'milliseconds';
}

const msecsIn = { seconds: 1000, milliseconds: 1 };

export function formatNumber(
  value: number | undefined,
  { duration, factor, fractionDigits = 0, minFractionDigits }: NumberRules,
): string {
  if (value === undefined || Number.isNaN(value)) return '';
  if (duration) return DurationTextHelper.format(value * msecsIn[duration]);
  const maximumFractionDigits = Math.max(fractionDigits, factor === 1 ? 0 : 3);
  return NumberFormatHelper.format(value / factor, {
    minimumFractionDigits: minFractionDigits,
    maximumFractionDigits,
    useGrouping: false,
  });
}

/** Names the parts of a duration, which are more for a long one. */
export function durationUnit(value: number | undefined, { duration }: NumberRules): string {
  const msecs = Math.abs(value ?? 0) * (duration ? msecsIn[duration] : 1);
  const clock = msecs >= 3_600_000 ? 'unit_hh_mm_ss' : 'unit_mm_ss';
  return msecs % 1000 ? `${clock}_msmsms` : clock;
}

/** NaN for a text that is no number. */
export function parseNumber(text: string, rules: NumberRules): number | undefined {
  if (!text.trim()) return undefined;
  const { duration, factor, fractionDigits = 0 } = rules;
  // The server keeps no finer parts of the unit, and multiplying adds some that nobody typed.
  const kept = (value: number) => Number(value.toFixed(fractionDigits));
  if (duration) return kept((DurationTextHelper.parse(text) ?? Number.NaN) / msecsIn[duration]);
  if (hasLooseGroups(text)) return Number.NaN;
  const shown = NumberFormatHelper.parse(text, Math.max(fractionDigits, factor === 1 ? 0 : 3));
  if (shown === null) return Number.NaN;
  return factor === 1 ? shown : kept(shown * factor);
}

/** "12.5" is hardly meant as 125 where a dot stands between thousands. */
function hasLooseGroups(text: string): boolean {
  const [whole = ''] = text.trim().split(getLocaleSeparator());
  return /[.,](?!\d{3}(?!\d))/.test(whole);
}

/** What is wrong with a number, with the limit in the words of the field. */
export function limitErrors(value: number, rules: NumberRules): ValidationErrors | undefined {
  const { min, max, minExclusive, maxExclusive } = rules;
  const told = (number: number) => (rules.duration ? formatNumber(number, rules) : number);
  if (max !== undefined && (maxExclusive ? value >= max : value > max)) {
    return { [maxExclusive ? 'maxExclusive' : 'max']: { max: told(max), actual: told(value) } };
  }
  if (min !== undefined && (minExclusive ? value <= min : value < min)) {
    return { [minExclusive ? 'minExclusive' : 'min']: { min: told(min), actual: told(value) } };
  }
  return undefined;
}
