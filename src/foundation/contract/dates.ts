// Apart from the other formats, as the date library is not needed to log in.
export { DateHelper, type DateTimeType, type FormatType, type Time } from '../format/dates';
export type { DateTimeParts, LocaleFormat } from '../i18n/locale';
