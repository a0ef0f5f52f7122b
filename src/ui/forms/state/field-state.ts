import { computed, type Signal, signal } from '@angular/core';
import { EqualityHelper } from '#foundation/contract/equality';
import { CollectionFieldType, type FieldType } from '../contract/field-types';
import type { FieldDescription } from '../contract/fields';
import type { ValidationErrors } from '../contract/validation';
import { isReadable, isWritable } from './field-rights';
import type { FormState, ServerError } from './form-state';
import { readPath } from './paths';
import { distinctValues, isEmptyValue, isSameValue } from './values';

/** How a list applies to several entities at once. */
export type MultiselectAction = 'Replace' | 'Extend' | 'Remove';

/** One field of a form, for the component that shows it. */
export class FieldState<Value = unknown> {
  /** The next entity may be of another class, in which the field means something else, or nothing. */
  private readonly described = computed(() => this.form.content().fields.find(this.path));
  /** Lists and maps are changed as a whole, whatever the form shows of them. */
  private readonly places = computed(() => this.form.placeOf(this.path), { equal: EqualityHelper.equals });

  readonly value = computed(
    () => readPath(this.form.current(), this.place + this.inner) as Value | undefined,
  );
  readonly modified = computed(() => {
    if (!this.form.edits().has(this.place)) return false;
    const before = this.form.placeBefore(this.place, this.inner);
    const isNew = before === undefined;
    const { base } = this.form;
    return !this.inner || (!isNew && !isSameValue(this.value(), readPath(base(), before), this.type));
  });
  /** The values that the edited entities have, unless it is the same for all. */
  readonly differing = computed((): readonly (Value | undefined)[] => {
    if (!this.form.multiselect()) return [];
    const values = this.form.objects().map((object) => readPath(object, this.place + this.inner));
    const distinct = distinctValues(values, this.type) as readonly (Value | undefined)[];
    return distinct.length > 1 ? distinct : [];
  });
  /** What some of the edited entities have in this list, and lose when the chosen values take its place. */
  readonly replaced = computed((): readonly unknown[] => {
    if (!(this.type instanceof CollectionFieldType) || this.action() !== 'Replace') return [];
    const present = this.differing().flatMap((list) => (list as readonly unknown[] | undefined) ?? []);
    const chosen = (this.value() as readonly unknown[] | undefined) ?? [];
    return [...new Set(present)].filter((value) => !chosen.some((other) => isSameValue(other, value)));
  });
  /** The same, until one has been chosen for all. */
  readonly alternatives = computed(() => (this.form.edits().has(this.place) ? [] : this.differing()));
  readonly disabled = computed(
    () => !this.form.modify() || !isWritable(this.form.content().allowedWriteFields, this.path),
  );
  readonly visible = computed(() => {
    const { allowedReadFields } = this.form.content();
    if (!isReadable(allowedReadFields, this.path)) return false;
    if (this.form.multiselect() && this.form.modify()) return !this.description?.unique;
    return !this.disabled() || !isEmptyValue(this.value(), this.type) || this.alternatives().length > 0;
  });

  /** Those that are to be seen now: nobody is blamed for what they have not yet written. */
  readonly errors: Signal<ValidationErrors | undefined> = computed(() => {
    // A row of a list begins empty.
    const checked = this.form.submitAttempt() || (this.modified() && !this.inner);
    // What can't be read is not missing as well.
    return this.form.refused().get(this.path) ?? (checked ? this.form.validate(this.path) : undefined);
  });
  readonly serverErrors: Signal<readonly ServerError[]> = computed(
    () => this.form.errors().byField.get(this.path) ?? [],
  );
  /** A text that is no value yet, or stands there in the user's own spelling. */
  readonly typed = signal<string | undefined>(undefined);
  readonly action = computed(() => this.form.actions().get(this.place) ?? 'Replace');

  constructor(
    private readonly form: FormState,
    readonly path: string,
  ) {}

  get description(): FieldDescription | undefined {
    return this.described();
  }

  get type(): FieldType | undefined {
    return this.described()?.type;
  }

  private get place(): string {
    return this.places()[0];
  }

  private get inner(): string {
    return this.places()[1];
  }

  set(value: Value | undefined): void {
    this.form.write(this.place, this.inner, value);
  }

  /** Its neighbours in a row stay as they are. */
  reset(): void {
    this.refuse(undefined);
    const before = this.form.placeBefore(this.place, this.inner);
    if (!this.inner) this.form.reset(this.place);
    else if (before) this.form.write(this.place, this.inner, readPath(this.form.base(), before));
  }

  /** What the server has. */
  original(): Value | undefined {
    return readPath(this.form.base(), this.place + this.inner) as Value | undefined;
  }

  /** Where the rows of the list stood before. */
  origins(): readonly (number | undefined)[] {
    const rows = (this.value() ?? []) as readonly unknown[];
    return this.form.origins().get(this.place) ?? rows.map((_, index) => index);
  }

  setOrigins(origins: readonly (number | undefined)[]): void {
    this.form.origins.update((all) => new Map(all).set(this.place, origins));
  }

  setAction(action: MultiselectAction): void {
    this.form.setAction(this.place, action);
  }

  /** What is typed can't be taken as a value; nothing is saved until it can. */
  refuse(errors: ValidationErrors | undefined): void {
    this.form.refuse(this.path, errors);
  }
}
