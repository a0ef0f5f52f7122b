import { Component, computed, type ElementRef, inject, input, viewChild } from '@angular/core';
import { AppRef } from '#ui/frame/contract/layout';
import type { DropdownOption } from '#ui/frame/contract/popup';
import { openDropdown } from '#ui/frame/shared/dropdown';
import type { OptionEditType } from '../contract/entity-screen';
import { EnumFieldType } from '../contract/field-types';
import { isEmptyValue } from '../state/values';
import { FormFieldBase } from './form-field';
import { FieldNotesComponent, LabelComponent } from './parts';

/** A choice among given values; those of an enumeration are known from the type of the field. */
@Component({
  selector: 'option-edit',
  imports: [LabelComponent, FieldNotesComponent],
  template: `
    <c-label [labelData]="this" />
    @if (!editing()) {
      <p class="line">
        @if (selected()?.iconCssClass; as icon) { <i [class]="'icon ' + icon" aria-hidden="true"></i> }
        {{ shownText() }}
      </p>
    } @else {
      @switch (optionType()) {
        @case ('Dropdown') {
          <span class="select">
            <select
              #select
              class="input"
              [id]="id"
              [disabled]="isDisabled()"
              [attr.aria-invalid]="hasErrors() || null"
              (change)="choose(+select.value)"
            >
              @if (alternatives().length) {
                <option value="-2" selected disabled>{{ shownText() }}</option>
              }
              @if (isNullable() || isUnset()) {
                <option value="-1" [selected]="isUnset()" [disabled]="!isNullable()">{{ noSelectionText() }}</option>
              }
              @if (isOutOfUse()) {
                <option value="-2" selected disabled>{{ shownText() }}</option>
              }
              @for (option of offered(); track option.value; let i = $index) {
                <option [value]="i" [selected]="option === selected()" [disabled]="option.disabled">
                  {{ optionText(option) }}
                </option>
              }
            </select>
            <i class="icon icon-chevron-down" aria-hidden="true"></i>
          </span>
        }
        @case ('Buttons') {
          <fieldset class="segments" [attr.aria-labelledby]="id + '-label'">
            @for (option of withNone(); track option.value) {
              <button
                type="button"
                [disabled]="isDisabled() || option.disabled"
                [attr.aria-pressed]="isSelected(option)"
                [class.is-among]="isAmong(option)"
                (click)="setValue(option.value)"
              >
                @if (option.iconCssClass; as icon) { <i [class]="'icon ' + icon" aria-hidden="true"></i> }
                {{ optionText(option) }}
              </button>
            }
          </fieldset>
        }
        @case ('ButtonsDropdown') {
          <button #button class="btn" type="button" [id]="id" [disabled]="isDisabled()" (click)="open()">
            @if (selected()?.iconCssClass; as icon) { <i [class]="'icon ' + icon" aria-hidden="true"></i> }
            <span class="cut">{{ shownText() }}</span>
            <i class="icon icon-chevron-down" aria-hidden="true"></i>
          </button>
        }
        @default {
          <fieldset [class]="optionType() === 'Radio' ? 'stack' : 'line'" [attr.aria-labelledby]="id + '-label'">
            @for (option of withNone(); track option.value) {
              <label class="choice" [class.is-among]="isAmong(option)">
                <input
                  type="radio"
                  class="check"
                  [name]="id"
                  [checked]="isSelected(option)"
                  [disabled]="isDisabled() || option.disabled"
                  (change)="setValue(option.value)"
                />
                {{ optionText(option) }}
              </label>
            }
          </fieldset>
        }
      }
    }
    <field-notes [of]="this" />
  `,
  styles: `
    fieldset.line { flex-wrap: wrap; --gap: var(--space-4); }
    .segments { width: fit-content; }
    /* What one of several entities has. */
    .is-among { text-decoration: underline dotted; text-underline-offset: 0.25em; }
  `,
})
export class OptionEditComponent<Value = unknown> extends FormFieldBase<Value> {
  readonly options = input<readonly DropdownOption<Value>[]>();
  readonly optionType = input<OptionEditType>('Dropdown');
  /** Values that are kept but not offered. */
  readonly hiddenOptions = input<readonly Value[]>([]);
  readonly emptyLabelKey = input('generic.noSelection');

  private readonly app = inject(AppRef, { optional: true });
  private readonly button = viewChild<ElementRef<HTMLElement>>('button');

  private readonly known = computed((): readonly DropdownOption<Value>[] => {
    const type = this.type();
    if (this.options() || !(type instanceof EnumFieldType)) return this.options() ?? [];
    return type.members.map((member) => ({
      value: member as Value,
      labelKey: type.enumMessageKeyPrefix + member,
    }));
  });
  protected readonly offered = computed(() =>
    this.known().filter(({ value }) => !this.hiddenOptions().includes(value) || value === this.current()),
  );
  protected readonly withNone = computed((): readonly DropdownOption<Value | undefined>[] =>
    this.isNullable()
      ? [{ value: undefined, labelKey: this.emptyLabelKey() }, ...this.offered()]
      : this.offered(),
  );
  protected readonly selected = computed(() => this.offered().find(({ value }) => value === this.current()));
  protected readonly noSelectionText = computed(() => this.texts.getTranslation(this.emptyLabelKey()));
  protected readonly isUnset = computed(
    () => isEmptyValue(this.current(), this.type()) && !this.selected() && !this.alternatives().length,
  );
  /** A choice that has been made can't go missing. */
  override readonly isRequired = computed(
    () => !!this.state() && this.editing() && !this.isNullable() && this.isUnset(),
  );
  /** Chosen long ago, and no longer on offer. */
  protected readonly isOutOfUse = computed(
    () => !isEmptyValue(this.current(), this.type()) && !this.selected(),
  );

  protected isSelected({ value }: DropdownOption<Value | undefined>): boolean {
    return value === this.current() && !this.alternatives().length;
  }

  protected isAmong({ value }: DropdownOption<Value | undefined>): boolean {
    return this.alternatives().includes(value);
  }

  protected override hintText(): string | undefined {
    return this.isOutOfUse() || this.selected()?.disabled
      ? this.texts.getTranslation('option-edit.invalid-option', this.textOf(this.current()))
      : super.hintText();
  }

  override textOf(value: Value | undefined): string {
    const option = this.known().find((known) => known.value === value);
    if (option) return this.optionText(option);
    return isEmptyValue(value, this.type()) ? this.noSelectionText() : String(value);
  }

  protected optionText({ label, labelKey, value }: DropdownOption<Value | undefined>): string {
    if (label) return label;
    if (labelKey) return this.texts.getTranslationIfExists(labelKey);
    if (typeof value === 'boolean') return this.texts.getTranslation(value ? 'generic.yes' : 'generic.no');
    return String(value ?? '');
  }

  protected choose(index: number): void {
    this.setValue(this.offered()[index]?.value);
  }

  protected async open(): Promise<void> {
    const anchor = this.button()?.nativeElement;
    if (!this.app || !anchor) return;
    const chosen = await openDropdown(this.app, anchor, {
      name: this.labelText(),
      options: this.offered(),
      selectedOption: this.current(),
      noSelectionText: this.isNullable() ? this.noSelectionText() : undefined,
    });
    if (chosen) this.setValue(chosen.value);
  }
}
