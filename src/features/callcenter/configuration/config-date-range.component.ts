import { Component, input, output } from '@angular/core';
import { TranslatePipe } from '#ui/widgets/translate';
import { dayMs, localTimeZone, type TimeWindow } from '../model/time-window';

const minuteMs = 60_000;

/** The end of a day is its last minute, as it could be taken for the beginning otherwise. */
const asText = (msecs: number) => {
  const minutes = Math.floor(Math.min(msecs, dayMs - minuteMs) / minuteMs);
  return [Math.floor(minutes / 60), minutes % 60].map((part) => String(part).padStart(2, '0')).join(':');
};

/** From when to when calls count, as days and times that mean the same tomorrow. */
@Component({
  selector: 'cc-config-date-range',
  imports: [TranslatePipe],
  template: `
    @for (end of ends; track end.name) {
      <fieldset class="field">
        <legend class="label">{{ 'app.callcenter.config.field.' + end.name | translate }}</legend>
        <span class="line">
          <span class="select">
            <select class="input" [attr.aria-label]="'app.callcenter.config.day' | translate" #day (change)="setDay(end.day, day.value === 'today')">
              <option value="today" [selected]="window()[end.day]">{{ 'app.callcenter.config.today' | translate }}</option>
              <option value="yesterday" [selected]="!window()[end.day]">{{ 'app.callcenter.config.yesterday' | translate }}</option>
            </select>
            <i class="icon icon-chevron-down" aria-hidden="true"></i>
          </span>
          <input #time type="time" class="input" [attr.aria-label]="'app.callcenter.config.time' | translate"
            [value]="text(window()[end.name])" (change)="setTime(end.name, time.value)" />
        </span>
      </fieldset>
    }
  `,
  styles:
    ':host { display: flex; flex-wrap: wrap; gap: var(--space-3); } fieldset { border: 0; padding: 0; } .select { min-width: 7rem; }',
})
export class CcConfigDateRangeComponent {
  readonly window = input.required<TimeWindow>();
  readonly onDateRange = output<TimeWindow>();

  protected readonly text = asText;
  protected readonly ends = [
    { name: 'from', day: 'fromToday' },
    { name: 'to', day: 'toToday' },
  ] as const;

  protected setTime(name: 'from' | 'to', text: string): void {
    const [hours = 0, minutes = 0] = text.split(':').map(Number);
    const msecs = (hours * 60 + minutes) * minuteMs;
    // Nothing can end at a day's beginning, so this is its end.
    if (text) this.set({ [name]: name === 'to' && !msecs ? dayMs : msecs });
  }

  protected setDay(name: 'fromToday' | 'toToday', today: boolean): void {
    this.set({ [name]: today });
  }

  private set(change: Partial<TimeWindow>): void {
    const { from, fromToday, to, toToday } = this.window();
    this.onDateRange.emit({ from, fromToday, to, toToday, ...change, timeZone: localTimeZone() });
  }
}
