import { getUsedLocale, numberFormat, TranslateHelper } from './locale';

export interface DurationOptions {
  readonly days?: boolean;
  readonly hours?: boolean;
  readonly minutes?: boolean;
  readonly seconds?: boolean;
  readonly displayZeroValues?: boolean;
  /** Writes small numbers as words. */
  readonly lowNumberNames?: boolean;
  readonly largestValueOnly?: boolean;
}

const units = [
  ['days', 'day', 86_400_000],
  ['hours', 'hour', 3_600_000],
  ['minutes', 'minute', 60_000],
  ['seconds', 'second', 1000],
] as const;

const names = {
  de: '0 1 zwei drei vier fünf sechs sieben acht neun zehn elf zwölf dreizehn'.split(' '),
  en: '0 one two three four five six seven eight nine ten eleven twelve thirteen'.split(' '),
};

/** Small numbers as words, by their value. */
const numberNames = (): readonly string[] => names[TranslateHelper.globalLanguage];

/** The time of a unit that is not asked for counts in the smaller ones. */
export function getDurationLocaleString(msecs: number, options: DurationOptions): string | undefined {
  if (!Number.isFinite(msecs)) return undefined;
  const parts: string[] = [];
  let rest = msecs;
  for (const [option, unit, length] of units) {
    if (!options[option]) continue;
    const amount = Math.floor(rest / length);
    rest -= amount * length;
    if (amount <= 0 && !options.displayZeroValues) continue;
    const number = (options.lowNumberNames && numberNames()[amount]) || String(amount);
    parts.push(`${number} ${unitName(unit, amount)}`);
  }
  return options.largestValueOnly ? (parts[0] ?? '') : parts.join(' ');
}

function unitName(unit: string, amount: number): string {
  const format = numberFormat(getUsedLocale(), { style: 'unit', unit, unitDisplay: 'long' });
  return format.formatToParts(amount).find(({ type }) => type === 'unit')?.value ?? '';
}
