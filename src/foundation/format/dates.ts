import dayjs, { type Dayjs } from 'dayjs';
import 'dayjs/locale/de.js';
import 'dayjs/locale/en-gb.js';
import customParseFormat from 'dayjs/plugin/customParseFormat.js';
import timezone from 'dayjs/plugin/timezone.js';
import utc from 'dayjs/plugin/utc.js';
import { hasText } from '../equality/presence';
import { type DateTimeParts, getLocaleFormat, TranslateHelper } from '../i18n/locale';
import { getLogger } from '../log/log-factory';

dayjs.extend(customParseFormat);
dayjs.extend(utc);
dayjs.extend(timezone);

export type DateTimeType = 'DateTime' | 'Date' | 'Time';
export type FormatType = 'Short' | 'Long';
/** Milliseconds since 1970, or a date. */
export type Time = number | Date;
type Maybe<T> = T | null | undefined;

const log = getLogger('DateHelper');
const locales = { de: 'de', en: 'en-gb' };

/** Writes by the pattern, in the language in use and in the zone given, else in that of the device. */
function format(time: Maybe<Time>, pattern: string, zone?: string): string {
  if (time === null || time === undefined) return '';
  const moment: Dayjs = zone ? dayjs(time).tz(zone) : dayjs(time);
  return moment.isValid() ? moment.locale(locales[TranslateHelper.globalLanguage]).format(pattern) : '';
}

function getStringFormat(parts: DateTimeParts, type: FormatType): string {
  return type === 'Short' ? parts.formatShort : parts.formatLong;
}

function dateTimeType(date: boolean, time: boolean): DateTimeType | undefined {
  if (date) return time ? 'DateTime' : 'Date';
  return time ? 'Time' : undefined;
}

function formatterOf(kind: 'date' | 'time' | 'dateTime') {
  return (time: Maybe<Time>, type: FormatType = 'Short', zone?: string): string =>
    format(time, getStringFormat(getLocaleFormat()[kind], type), zone);
}

/** Dates and times as people write them in the language in use. */
export const DateHelper = {
  format,
  formatDate: formatterOf('date'),
  formatTime: formatterOf('time'),
  formatDateTime: formatterOf('dateTime'),
  getStringFormat,
  dateTimeType,

  getDateTimeLocaleFormat(date: boolean, time: boolean): DateTimeParts | undefined {
    const formats = getLocaleFormat();
    if (date) return time ? formats.dateTime : formats.date;
    return time ? formats.time : undefined;
  },

  getTypeAsFormatType(type: string): FormatType {
    return type.toLowerCase() === 'short' ? 'Short' : 'Long';
  },

  /** The pattern in the letters of the user's own words for day and year. */
  getPlaceholderFormat(pattern: string): string {
    const german = TranslateHelper.globalLanguage === 'de';
    return german ? pattern.replaceAll('D', 'T').replaceAll('Y', 'J') : pattern;
  },

  /** Takes only what is a real date or time, written in one of the accepted forms. */
  parseDateTime(text: string, parts: DateTimeParts, zone?: string): Date | undefined {
    const moment = dayjs(text.trim(), [...parts.parseArray], true);
    if (!moment.isValid()) return undefined;
    return (zone ? moment.tz(zone, true) : moment).toDate();
  },

  getYearsSince(date: Maybe<Time>): number {
    return date === null || date === undefined ? 0 : dayjs().diff(date, 'year') || 0;
  },

  /** The id and the day of a source revision, as version control names them in one text. */
  formatRevision(revision: Maybe<string>, fallback: string, pattern = 'DD.MM.YYYY HH:mm'): string {
    if (!hasText(revision?.trim())) return fallback;
    const text = revision.trim().replaceAll('_', ' ');
    const time = new Date(text.slice(13));
    if (text.length !== 43) return text;
    if (!Number.isNaN(time.getTime())) return `${text.slice(0, 12)} ${format(time, pattern)}`;
    log.w(`Failed to format revision: ${text}`)();
    return text;
  },
};
