import { Component, computed, input } from '@angular/core';
import { DateHelper } from '#foundation/contract/dates';
import { dayMs } from '../model/time-window';
import type { Figures } from '../statistics/figures';

/** Of which time the calls are. */
@Component({
  selector: 'cc-period',
  host: { class: 'caption muted num' },
  template: '{{ text() }}',
})
export class PeriodComponent {
  readonly figures = input.required<Figures>();

  protected readonly text = computed(() => {
    const { fromStartDateTimeConsidered: from, toStartDateTimeConsidered: to } = this.figures();
    if (!from || !to) return '';
    // An end at midnight still belongs to the day before.
    if (to - from === dayMs) return DateHelper.formatDate(from);
    const sameDay = new Date(from).toDateString() === new Date(to - 1).toDateString();
    const end = sameDay ? DateHelper.formatTime(to) : DateHelper.formatDateTime(to);
    return `${DateHelper.formatDateTime(from)} – ${end}`;
  });
}
