import { inject, Pipe, type PipeTransform } from '@angular/core';
import { DateHelper } from '#foundation/contract/dates';
import { TranslateService } from '#foundation/contract/texts';

/** Making one takes longer than drawing the line of a day, of which many pass by while somebody scrolls. */
const formats = new Map<string, Intl.DateTimeFormat>();

function formatOf(locale: string, year: 'numeric' | undefined): Intl.DateTimeFormat {
  const key = `${locale} ${year}`;
  const format =
    formats.get(key) ??
    new Intl.DateTimeFormat(locale, { weekday: 'long', day: 'numeric', month: 'long', year });
  formats.set(key, format);
  return format;
}

/** A day as people speak of it. */
@Pipe({ name: 'day' })
export class DayPipe implements PipeTransform {
  private readonly texts = inject(TranslateService);

  /** `today` is the beginning of the present day. */
  transform(day: Date, today: number): string {
    const yesterday = new Date(today);
    yesterday.setDate(yesterday.getDate() - 1);
    if (day.getTime() === today) return this.texts.getTranslation('timeline.today');
    if (day.getTime() === yesterday.getTime()) return this.texts.getTranslation('timeline.yesterday');
    const sameYear = day.getFullYear() === yesterday.getFullYear();
    return formatOf(this.texts.getUsedLocale(), sameYear ? undefined : 'numeric').format(day);
  }
}

/** Formats each time once, however often its row is looked at. */
@Pipe({ name: 'timeOfDay' })
export class TimeOfDayPipe implements PipeTransform {
  transform(date: Date): string {
    return DateHelper.formatTime(date);
  }
}
