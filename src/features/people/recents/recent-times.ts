import { Injectable, inject } from '@angular/core';
import { DateHelper } from '#foundation/contract/dates';
import { TranslateService } from '#foundation/contract/texts';
import { UsedLanguage } from '#ui/frame/contract/language';
import { TODAY } from '../shared/today';

const midnightBefore = (time: number | Date) => new Date(time).setHours(0, 0, 0, 0);
/** Around a clock change, a day has an hour more or less. */
const daysBetween = (from: number, to: number) => Math.round((to - from) / (24 * 3600_000));

/** When something was last heard of a conversation: today by the hour, earlier by the day. */
@Injectable({ providedIn: 'root' })
export class RecentTimes {
  private readonly texts = inject(TranslateService);
  private readonly language = inject(UsedLanguage);
  private readonly today = inject(TODAY);

  format(timestamp: number): string {
    this.language();
    if (!timestamp) return '';
    const days = daysBetween(midnightBefore(timestamp), this.today());
    if (days <= 0) return DateHelper.formatTime(timestamp);
    if (days === 1) return this.texts.getTranslation('people.recents.yesterday');
    return DateHelper.format(timestamp, days < 7 ? 'dddd' : 'D. MMM');
  }
}
