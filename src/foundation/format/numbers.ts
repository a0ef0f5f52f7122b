import { getLocaleSeparator, getSeparator, getUsedLocale, numberFormat } from '../i18n/locale';
import { getLogger } from '../log/log-factory';

const log = getLogger('NumberFormatHelper');

type Maybe<T> = T | null | undefined;

const isFiniteNumber = (value: unknown): value is number => Number.isFinite(value);

/** Reads and writes numbers as people do in the language in use. */
export const NumberFormatHelper = {
  getNumberOfFractionDigits(value: Maybe<number>, fallback = -1): number {
    if (!isFiniteNumber(value)) return fallback;
    return /\.(\d+)$/.exec(String(value))?.[1]?.length ?? 0;
  },

  format(value: Maybe<number>, options?: Intl.NumberFormatOptions, locale?: string, fallback = ''): string {
    if (!isFiniteNumber(value)) return fallback;
    try {
      return numberFormat(locale?.trim() || getUsedLocale(), options).format(value);
    } catch (error) {
      log.w(`Failed to format number ${value} with format ${JSON.stringify(options)}`, error)();
      return fallback;
    }
  },

  /** 50 is one half. */
  formatPercent: (value: Maybe<number>, fallback = ''): string =>
    isFiniteNumber(value) ? NumberFormatHelper.format(value / 100, { style: 'percent' }) : fallback,

  /** Rounds to the fraction digits; without any, the fraction is cut off. */
  parse<F = null>(
    text: Maybe<string>,
    fractionDigits = 0,
    locale?: string,
    fallback: F = null as F,
  ): number | F {
    const decimal = locale?.trim() ? getSeparator(locale) : getLocaleSeparator();
    const group = decimal === '.' ? ',' : '.';
    const plain = (text ?? '').trim().replaceAll(group, '').replaceAll(decimal, '.');
    if (!/^[-+]?(\d+\.?\d*|\.\d+)$/.test(plain)) return fallback;
    const factor = 10 ** fractionDigits;
    const value =
      fractionDigits > 0 ? Math.round(Number(plain) * factor) / factor : Math.trunc(Number(plain));
    // "-0" would show up again as such.
    return value || 0;
  },

  containsNonNumberCharacters(value: unknown): boolean {
    return typeof value === 'number' ? !isFiniteNumber(value) : !/^[-\d,.]+$/.test(String(value ?? ''));
  },

  or: (value: Maybe<number>, fallback: number): number => (isFiniteNumber(value) ? value : fallback),
  or0: (value: Maybe<number>): number => (isFiniteNumber(value) ? value : 0),
  orMax: (value: Maybe<number>): number => (isFiniteNumber(value) ? value : Number.MAX_VALUE),

  /** A limit that is missing or no number does not limit. */
  clamp(value: number, min?: number, max?: number): number {
    const [low, high] = [min, max].map((limit) => (isFiniteNumber(limit) ? limit : undefined));
    if (Number.isNaN(value)) return low ?? 0;
    return Math.max(Math.min(value, high ?? value), low ?? Number.NEGATIVE_INFINITY);
  },
};
