import { booleanAttribute, computed, Directive, effect, inject, input, model, signal } from '@angular/core';
import { TranslateService } from '#foundation/contract/texts';
import { matchesHotkey, parseHotkey } from '#ui/frame/contract/hotkey-text';
import { FocusHelper } from '#ui/frame/shared/focus-helper';
import { asLabel } from '#ui/frame/shared/hotkey-label';
import { BooleanFieldType, CollectionFieldType, type FieldType } from '../contract/field-types';
import type { FieldState } from '../contract/form-state';
import { ValidationErrorHelper, type ValidationErrors } from '../contract/validation';
import { isEmptyValue, isSameValue } from '../state/values';
import { FormStateDirective, FormTabDirective } from './form-state.directive';
import { fieldErrorTexts, fieldLabel } from './texts';

let count = 0;

const undoHotkey = 'CmdOrCtrl+Z';

// biome-ignore lint/suspicious/noExplicitAny: labels and errors are the same for values of all kinds
export type AnyField = FormFieldBase<any>;

/**
 * What all fields have in common. Inside a form, `field` names what they edit; outside, they are bound to a `value`.
 * Their text and type follow from the description of the field, unless given.
 */
@Directive({
  host: {
    '[class]': "line() ? 'setting' : 'field'",
    '[style.display]': "visible() ? null : 'none'",
    '(keydown)': 'press($event)',
  },
})
export abstract class FormFieldBase<Value = unknown> {
  readonly field = input<string>();
  readonly value = model<Value>();
  readonly fieldType = input<FieldType>();

  readonly label = input<string>();
  readonly labelKey = input<string>();
  /** Also a ready text, such as that of a company for a field of its own. */
  readonly labelDescriptionKey = input<string>();
  /** Text and control side by side, as in the settings. */
  readonly line = input(false, { transform: booleanAttribute });

  readonly disabled = input(false, { transform: booleanAttribute });
  readonly processing = input(false, { transform: booleanAttribute });
  /** False to show the value as a text; a form decides for its fields. */
  readonly modify = input(true);
  readonly displayAlways = input(false, { transform: booleanAttribute });
  readonly nullable = input<boolean>();
  readonly externalErrors = input<ValidationErrors>();

  readonly id = `form-field-${count++}`;
  protected readonly texts = inject(TranslateService);
  protected readonly form = inject(FormStateDirective, { optional: true });
  private readonly tab = inject(FormTabDirective, { optional: true });
  /** The field in the form around it. */
  readonly state = computed((): FieldState<Value> | undefined => {
    const path = this.field();
    return path === undefined ? undefined : this.form?.state().field<Value>(path);
  });

  readonly type = computed(() => this.fieldType() ?? this.state()?.type);
  readonly current = computed((): Value | undefined => (this.state() ?? this).value());
  readonly editing = computed(() => (this.state() ? !!this.form?.state().modify() : this.modify()));
  readonly isBusy = computed(() => this.processing() || !!(this.state() && this.form?.state().processing()));
  readonly isDisabled = computed(() => this.disabled() || this.isBusy() || !!this.state()?.disabled());
  readonly isNullable = computed(() => this.nullable() ?? this.type()?.nullAllowed ?? true);
  readonly isRequired = computed(
    () =>
      !!this.state() && this.editing() && !this.isNullable() && !(this.type() instanceof BooleanFieldType),
  );
  readonly visible = computed(() => this.displayAlways() || (this.state()?.visible() ?? true));
  readonly canUndo = computed(() => !!this.state()?.modified() && !this.isDisabled());
  /** A list of objects holds too much for one key. */
  protected readonly canUndoByKey: boolean = true;
  readonly undoText = computed(() =>
    this.canUndoByKey
      ? this.texts.getTranslation('form.undoByKey', asLabel(undoHotkey, this.texts))
      : this.texts.getTranslation('form.undo'),
  );
  /** The different values of several entities, until one has been chosen for all. */
  readonly alternatives = computed(() => this.state()?.alternatives() ?? []);
  /** Those that can be chosen for all. */
  readonly choices = computed(() =>
    (this.state()?.differing() ?? []).filter(
      (value) => !isEmptyValue(value, this.type()) && !isSameValue(value, this.current(), this.type()),
    ),
  );
  /** Several entities are to lose their values. */
  readonly isCleared = computed(
    () =>
      !!this.form?.state().multiselect() &&
      !!this.state()?.modified() &&
      isEmptyValue(this.current(), this.type()),
  );
  readonly canClear = computed(
    () => !!this.state()?.differing().length && this.isNullable() && !this.isCleared(),
  );

  readonly labelText = computed(() => {
    const [key, description] = [this.labelKey(), this.state()?.description];
    if (key) return this.texts.getTranslation(key);
    return this.label() ?? (description ? fieldLabel(this.texts, description) : '');
  });
  /** What there is to know about the field. */
  readonly hint = computed(() => this.hintText());
  readonly shownText = computed(() => {
    if (this.isCleared()) return this.texts.getTranslation('generic.multiselect.delete');
    return this.alternatives().length ? this.differenceText() : this.textOf(this.current());
  });
  /** Stands in an empty control. */
  readonly placeholderText = computed(() =>
    this.alternatives().length || this.isCleared() ? this.shownText() : '',
  );

  private readonly refused = signal<ValidationErrors | undefined>(undefined);
  readonly errorLines = computed((): readonly string[] => {
    const state = this.state();
    const own = state ? undefined : this.refused();
    const errors = ValidationErrorHelper.mergeValidationErrors(this.externalErrors(), own);
    return fieldErrorTexts(this.texts, state, errors);
  });
  readonly hasErrors = computed(() => this.errorLines().length > 0);

  constructor() {
    // What stands in a component of a screen is known to the form by this alone.
    effect((onCleanup) => {
      const path = this.field();
      const form = this.form?.state();
      if (path === undefined || !form || !this.visible()) return;
      const required = this.nullable() === false && this.isRequired();
      onCleanup(form.show({ path, tab: this.tab?.name(), required }));
    });
  }

  protected hintText(): string | undefined {
    if (this.state()?.modified() && this.state()?.replaced().length)
      return this.texts.getTranslation('form.multiselect.replaced', this.form?.state().objects().length);
    const key = this.labelDescriptionKey();
    return key ? this.texts.getTranslationIfExists(key) : this.state()?.description?.custom?.description;
  }

  /** The value in words. */
  textOf(value: Value | undefined): string {
    return isEmptyValue(value) ? '' : String(value);
  }

  /** What stands for the values of several entities. */
  protected differenceText(): string {
    return this.texts.getTranslation('generic.multiselect', this.alternatives().length);
  }

  /** Takes the value from all edited entities. */
  clear(): void {
    this.state()?.setAction('Replace');
    this.setValue((this.type() instanceof CollectionFieldType ? [] : undefined) as Value | undefined);
  }

  setValue(value: Value | undefined): void {
    if (this.isDisabled()) return;
    this.refuse(undefined);
    const state = this.state();
    if (state) state.set(value);
    this.value.set(value);
  }

  reset(): void {
    this.refuse(undefined);
    this.state()?.reset();
  }

  protected press(event: KeyboardEvent): void {
    if (!this.canUndoByKey || !this.canUndo() || this.writes(event.target)) return;
    if (!matchesHotkey(parseHotkey(undoHotkey)!, event)) return;
    event.preventDefault();
    event.stopPropagation();
    this.reset();
  }

  /** There, the key takes back what was written last. */
  protected writes(target: EventTarget | null): boolean {
    return FocusHelper.isTextField(target) && !(target instanceof HTMLSelectElement);
  }

  /** A field that has been emptied again leaves several entities as they are; answers whether it was that. */
  protected keepsAll(isEmptied: boolean): boolean {
    if (!isEmptied || !this.state()?.differing().length) return false;
    this.reset();
    return true;
  }

  /** What is typed can't be taken as a value; a form isn't saved until it can. */
  protected refuse(errors: ValidationErrors | undefined): void {
    this.refused.set(errors);
    this.state()?.refuse(errors);
  }
}
