import { Component, computed, Directive, input } from '@angular/core';
import { FormFieldBase } from './form-field';
import { MultiselectActionComponent } from './multiselect-action.component';
import { FieldNotesComponent, LabelComponent } from './parts';

/** A field with several values, each of which can be taken away. */
@Directive()
export abstract class ListFieldBase<Value> extends FormFieldBase<readonly Value[]> {
  readonly canAdd = computed(() => this.editing() && !this.isDisabled());
  readonly canRemove = computed(
    () => this.canAdd() && (this.isNullable() || (this.current()?.length ?? 0) > 1),
  );

  /** What becomes of a value that is added here, as several entities may be edited. */
  protected readonly addition = computed(() => {
    if (this.state()?.replaced().length) return 'Replace';
    return this.state()?.action() === 'Remove' ? 'Remove' : 'Extend';
  });

  protected add(values: readonly Value[]): void {
    this.setValue([...new Set([...(this.current() ?? []), ...values])]);
  }

  protected remove(value: Value): void {
    const values = (this.current() ?? []).filter((other) => other !== value);
    if (!this.keepsAll(!values.length)) this.setValue(values);
  }
}

/** What stands around the values of such a field, which come as pills, and around the control for new ones. */
@Component({
  selector: 'list-field',
  imports: [LabelComponent, FieldNotesComponent, MultiselectActionComponent],
  host: { style: 'display: contents' },
  template: `
    @let field = of();
    <c-label [labelData]="field" />
    <multiselect-action [of]="field" />
    @if (field.placeholderText()) { <p class="muted">{{ field.shownText() }}</p> }
    <span class="line pills"><ng-content select="value-pill" /></span>
    <ng-content />
    <field-notes [of]="field" />
  `,
  styles: `
    .pills { flex-wrap: wrap; --gap: 0.375rem; }
    .pills:empty { display: none; }
  `,
})
export class ListFieldComponent {
  // biome-ignore lint/suspicious/noExplicitAny: the same for values of all kinds
  readonly of = input.required<ListFieldBase<any>>();
}
