import { Component, computed, input } from '@angular/core';
import dayjs from 'dayjs';
import { DateHelper, type FormatType } from '#foundation/format/dates';
import { asLabel } from '#ui/frame/shared/hotkey-label';
import { TooltipDirective } from '#ui/widgets/tooltip';
import { TranslatePipe } from '#ui/widgets/translate';
import { DateFieldType, FieldTypes } from '../contract/field-types';
import type { ValidationErrors } from '../contract/validation';
import { FieldNotesComponent, HelpsFieldDirective, LabelComponent } from './parts';
import { TypedFieldBase } from './typed-field';

/** What the pickers of the browser ask for and answer. */
const pickers = {
  Date: { type: 'date', pattern: 'YYYY-MM-DD' },
  DateTime: { type: 'datetime-local', pattern: 'YYYY-MM-DDTHH:mm' },
  Time: { type: 'time', pattern: 'HH:mm' },
};

/** A date, a time or both: written as people write them, or picked. */
@Component({
  selector: 'date-time-edit',
  imports: [LabelComponent, FieldNotesComponent, HelpsFieldDirective, TooltipDirective, TranslatePipe],
  template: `
    <c-label [labelData]="this" />
    @if (!editing()) {
      <p class="num">{{ shownText() }}</p>
    } @else {
      <span class="with-icon">
        <input
          #input
          class="input num"
          autocomplete="off"
          [id]="id"
          [value]="typed() ?? textOf(current())"
          [placeholder]="placeholderText() || dateType().getPlaceholderFormat(format())"
          [disabled]="isDisabled()"
          [attr.aria-invalid]="hasErrors() || null"
          (input)="write(input.value)"
          (blur)="leave()"
          (keydown.alt.arrowdown)="$event.preventDefault(); calendar.showPicker()"
        />
        <button
          helps-field
          class="btn btn-icon btn-quiet btn-s end"
          type="button"
          [disabled]="isDisabled()"
          [text-tooltip]="'form.pickDate' | translate: pickKey"
          (click)="calendar.showPicker()"
        >
          <i [class]="'icon icon-' + (dateType().date ? 'calendar' : 'clock')" aria-hidden="true"></i>
        </button>
        <input
          #calendar
          class="picker"
          tabindex="-1"
          aria-hidden="true"
          [type]="picker().type"
          [value]="pickerValue()"
          (change)="pick(calendar.value)"
        />
      </span>
    }
    <field-notes [of]="this" />
  `,
  styles: `
    .with-icon { max-width: 14rem; }
    .picker { position: absolute; inset: auto 0 0 auto; width: 1px; height: 1px; padding: 0; border: 0; opacity: 0; }
  `,
})
export class DateTimeEditComponent extends TypedFieldBase<Date> {
  readonly format = input<FormatType>('Short');

  protected readonly dateType = computed(() => {
    const type = this.type();
    return type instanceof DateFieldType ? type : FieldTypes.DateNull;
  });
  protected readonly picker = computed(() => pickers[this.dateType().dateTimeType]);
  protected readonly pickerValue = computed(() =>
    DateHelper.format(this.dateType().shown(this.current()), this.picker().pattern),
  );

  protected readonly pickKey = asLabel('Alt+Down', this.texts);

  override textOf(value: Date | undefined): string {
    return this.dateType().format(value, this.format());
  }

  protected write(text: string): void {
    if (this.keepsAll(!text)) return;
    this.typed.set(text);
    const date = DateHelper.parseDateTime(text, this.dateType().dateTimeFormat);
    if (text.trim() && !date) this.refuse(this.unreadable());
    else if (!date && !this.isNullable()) this.refuse({ required: true });
    else this.setValue(date && this.onSameDay(date));
  }

  /** What is a date may still lack its time. */
  private unreadable(): ValidationErrors {
    const type = this.dateType();
    const args = [type.getPlaceholderFormat(this.format())];
    return type.time ? { customWithArgs: { key: 'form.writeAs', args } } : { date: true };
  }

  protected pick(text: string): void {
    const picked = dayjs(this.dateType().date ? text : `${dayjs().format('YYYY-MM-DD')}T${text}`);
    if (!picked.isValid()) return;
    this.typed.set(undefined);
    this.setValue(this.onSameDay(picked.toDate()));
  }

  /** A new time belongs to the day that the value had. */
  private onSameDay(date: Date): Date {
    const day = this.current();
    if (this.dateType().date || !day) return this.dateType().stored(date);
    const time = new Date(day);
    time.setHours(date.getHours(), date.getMinutes(), date.getSeconds(), 0);
    return time;
  }
}
