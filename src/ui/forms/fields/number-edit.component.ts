import { booleanAttribute, Component, computed, input, numberAttribute } from '@angular/core';
import { NumberFieldType } from '../contract/field-types';
import { durationUnit, formatNumber, limitErrors, type NumberRules, parseNumber } from './number-rules';
import { FieldNotesComponent, LabelComponent } from './parts';
import { TypedFieldBase } from './typed-field';

/** A number or a duration, typed or chosen with a slider. */
@Component({
  selector: 'number-edit',
  imports: [LabelComponent, FieldNotesComponent],
  template: `
    <c-label [labelData]="this" />
    @if (!editing() && !isUnset()) {
      <p class="num">{{ shownText() }} {{ alternatives().length ? '' : unit() }}</p>
    } @else if (editing()) {
      <span class="line">
        @if (slider()) {
          <input
            #range
            type="range"
            class="grow"
            [id]="id"
            [min]="(rules().min ?? 0) / rules().factor"
            [max]="(rules().max ?? 100) / rules().factor"
            [value]="(current() ?? 0) / rules().factor"
            [disabled]="isDisabled()"
            (input)="apply(range.valueAsNumber * rules().factor)"
          />
          <span class="num">{{ shownText() }}</span>
        } @else {
          <input
            #input
            class="input num"
            autocomplete="off"
            [id]="id"
            [attr.inputmode]="rules().duration ? 'text' : 'decimal'"
            [value]="typed() ?? shownNumber()"
            [placeholder]="placeholderText()"
            [disabled]="isDisabled()"
            [attr.aria-invalid]="hasErrors() || null"
            (input)="write(input.value)"
            (blur)="leave()"
            (keydown.arrowUp)="step(1, $event)"
            (keydown.arrowDown)="step(-1, $event)"
            (wheel)="turn($event, input)"
          />
        }
        @if (unit(); as text) { <span class="muted">{{ text }}</span> }
      </span>
    }
    <field-notes [of]="this" />
  `,
  styles: '.input { max-width: 10rem; }',
})
export class NumberEditComponent extends TypedFieldBase<number> {
  readonly minValue = input<number>();
  readonly maxValue = input<number>();
  readonly minExclusive = input(false, { transform: booleanAttribute });
  readonly maxExclusive = input(false, { transform: booleanAttribute });
  /** The stored value is the shown one times this. */
  readonly factor = input(1, { transform: numberAttribute });
  /** The value is shown as on a clock and stored in this unit. */
  readonly duration = input<'seconds' | 'milliseconds'>();
  /** Shown as an empty field, and what an emptied field means. */
  readonly hideEmptyValue = input<number>();
  readonly slider = input(false, { transform: booleanAttribute });
  readonly unitKey = input<string>();
  override readonly isNullable = computed(
    () => this.hideEmptyValue() !== undefined || (this.nullable() ?? this.type()?.nullAllowed ?? true),
  );
  protected readonly isUnset = computed(
    () => this.hideEmptyValue() !== undefined && this.current() === this.hideEmptyValue(),
  );
  override readonly visible = computed(
    () => this.displayAlways() || ((this.state()?.visible() ?? true) && (this.editing() || !this.isUnset())),
  );

  protected readonly rules = computed((): NumberRules => {
    const type = this.type();
    const content = type instanceof NumberFieldType ? type.content : undefined;
    return {
      min: this.minValue() ?? content?.min,
      max: this.maxValue() ?? content?.max,
      minExclusive: this.minExclusive() || content?.minExclusive,
      maxExclusive: this.maxExclusive() || content?.maxExclusive,
      fractionDigits: type instanceof NumberFieldType ? type.fractionDigits : undefined,
      minFractionDigits: content?.minFractionDigits,
      factor: this.factor() || 1,
      duration: this.duration(),
    };
  });
  protected readonly unit = computed(() => {
    const [key, type] = [this.unitKey(), this.type()];
    if (this.duration()) return this.texts.getTranslation(durationUnit(this.current(), this.rules()));
    if (key) return this.texts.getTranslation(key, (this.current() ?? 0) / this.rules().factor);
    return type instanceof NumberFieldType ? type.content?.unit : undefined;
  });
  protected readonly shownNumber = computed(() =>
    this.current() === this.hideEmptyValue() ? '' : this.textOf(this.current()),
  );

  override textOf(value: number | undefined): string {
    return formatNumber(value, this.rules());
  }

  protected write(text: string): void {
    if (this.keepsAll(!text)) return;
    this.typed.set(text);
    const value = parseNumber(text, this.rules()) ?? this.hideEmptyValue();
    if (value === undefined && !this.isNullable()) this.refuse({ required: true });
    else if (Number.isNaN(value)) this.refuse({ notANumber: true });
    else this.apply(value);
  }

  /** A value beyond the limits stays where it was typed. */
  protected apply(value: number | undefined): void {
    const errors = value === undefined ? undefined : limitErrors(value, this.rules());
    if (errors) this.refuse(errors);
    else this.setValue(value);
  }

  protected step(by: number, event: Event): void {
    event.preventDefault();
    const { factor, duration } = this.rules();
    const next = (this.current() ?? 0) + by * (duration === 'milliseconds' ? 1000 : factor);
    if (limitErrors(next, this.rules())) return;
    this.typed.set(undefined);
    this.setValue(next);
  }

  /** Only where somebody is writing, or a page that scrolls would change what lies under the mouse. */
  protected turn(event: WheelEvent, field: HTMLInputElement): void {
    if (document.activeElement === field && event.deltaY) this.step(event.deltaY < 0 ? 1 : -1, event);
  }
}
