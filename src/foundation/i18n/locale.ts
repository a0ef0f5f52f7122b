import type { Language } from '../contract/texts';

/** How dates or times are written and read, in the format texts of the date library. */
export interface DateTimeParts {
  readonly formatShort: string;
  readonly formatLong: string;
  /** What is accepted as input, tried in this order. */
  readonly parseArray: readonly string[];
}

export interface LocaleFormat {
  readonly date: DateTimeParts;
  readonly time: DateTimeParts;
  readonly dateTime: DateTimeParts;
}

const tags: Readonly<Record<Language, string>> = { de: 'de-DE', en: 'en-GB' };
const formats: Readonly<Record<Language, LocaleFormat>> = { de: formatsWith('.'), en: formatsWith('/') };

/** Both languages write the day first and count 24 hours. */
function formatsWith(mark: string): LocaleFormat {
  const days = ['YYYY', 'YY'].flatMap((year) =>
    ['DD', 'D'].flatMap((day) => ['MM', 'M'].map((month) => [day, month, year].join(mark))),
  );
  const date = {
    formatShort: `DD${mark}MM${mark}YY`,
    formatLong: `DD${mark}MM${mark}YYYY`,
    parseArray: [...days, 'YYYY-MM-DD'],
  };
  const time = {
    formatShort: 'HH:mm',
    formatLong: 'HH:mm:ss',
    parseArray: ['HH:mm:ss', 'HH:mm', 'H:mm:ss', 'H:mm', 'HHmm', 'H'],
  };
  return {
    date,
    time,
    dateTime: {
      formatShort: `${date.formatShort} ${time.formatShort}`,
      formatLong: `${date.formatLong} ${time.formatLong}`,
      parseArray: date.parseArray.flatMap((day) => time.parseArray.map((hour) => `${day} ${hour}`)),
    },
  };
}

let language: Language = 'en';

/** The language in use, for code that formats but has no texts at hand. */
export const TranslateHelper = {
  get globalLanguage(): Language {
    return language;
  },
  set globalLanguage(next: Language) {
    language = next;
  },
};

/** The tag for `Intl`. */
export const getUsedLocale = (): string => tags[language];

export const getLocaleFormat = (): LocaleFormat => formats[language];

/** In which people may write something, besides what this program speaks. */
export const writtenLanguages = ['de', 'en', 'fr', 'es', 'it', 'nl', 'pl', 'pt', 'cs', 'tr'] as const;

export function languageName(locale: string): string {
  try {
    return new Intl.DisplayNames(getUsedLocale(), { type: 'language' }).of(locale) ?? locale;
  } catch {
    // A server may use marks of its own.
    return locale;
  }
}

/** Such as "Europe/Berlin · Central European Time". */
export function zoneName(timeZone: string): string {
  const format = new Intl.DateTimeFormat(getUsedLocale(), { timeZone, timeZoneName: 'longGeneric' });
  const name = format.formatToParts().find(({ type }) => type === 'timeZoneName')?.value;
  return [timeZone, name].filter(Boolean).join(' · ');
}

/** Of a text in several languages the one to show; any of them rather than none. */
export function inUsedLanguage(texts: ReadonlyMap<string, string> | undefined): string | undefined {
  return texts?.get(language) || [...(texts?.values() ?? [])].find(Boolean);
}

const numberFormats = new Map<string, Intl.NumberFormat>();

/** Making one takes longer than using it, and every row of a list needs some. */
export function numberFormat(locale: string, options?: Intl.NumberFormatOptions): Intl.NumberFormat {
  const key = `${locale} ${JSON.stringify(options)}`;
  const format = numberFormats.get(key) ?? new Intl.NumberFormat(locale, options);
  numberFormats.set(key, format);
  return format;
}

/** The mark before the decimals of a number. */
export function getSeparator(locale: string): string {
  const parts = numberFormat(locale).formatToParts(1.5);
  return parts.find(({ type }) => type === 'decimal')?.value ?? '.';
}

export const getLocaleSeparator = (): string => getSeparator(getUsedLocale());
