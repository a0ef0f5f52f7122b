import { Component, computed, input } from '@angular/core';
import { DateHelper } from '#foundation/contract/dates';
import type { Figures } from '../statistics/figures';

function periodOf({ fromStartDateTimeConsidered: from, toStartDateTimeConsidered: to }: Figures): string {
  if (!from || !to) return '';
  // An end at midnight still belongs to the day before; where clocks change, it is 23 or 25 hours away.
  const midnight = (hours: number) => new Date(from).setHours(hours, 0, 0, 0);
  if (from === midnight(0) && to === midnight(24)) return DateHelper.formatDate(from);
  const sameDay = new Date(from).toDateString() === new Date(to - 1).toDateString();
  const end = sameDay ? DateHelper.formatTime(to) : DateHelper.formatDateTime(to);
  return `${DateHelper.formatDateTime(from)} – ${end}`;
}

/** Of which time the calls are; lines may count different ones. */
@Component({
  selector: 'cc-period',
  host: { class: 'caption muted num' },
  template: '{{ text() }}',
})
export class PeriodComponent {
  readonly figures = input.required<readonly (Figures | undefined)[]>();

  protected readonly text = computed(() => {
    const periods = this.figures().map((figures) => (figures ? periodOf(figures) : ''));
    return [...new Set(periods)].filter(Boolean).join(', ');
  });
}
