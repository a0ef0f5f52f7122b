import { booleanAttribute, Component, input } from '@angular/core';
import { FormFieldBase } from './form-field';
import { FieldNotesComponent, LabelComponent } from './parts';

/** Yes or no, as a switch. */
@Component({
  selector: 'bool-edit',
  imports: [LabelComponent, FieldNotesComponent],
  template: `
    <c-label [labelData]="this" />
    @if (editing()) {
      <span class="line">
      @if (alternatives().length) { <span class="muted">{{ shownText() }}</span> }
      <input
        #box
        type="checkbox"
        [id]="id"
        [class]="checkbox() ? 'check' : 'switch'"
        [attr.role]="checkbox() ? null : 'switch'"
        [checked]="!!current()"
        [indeterminate]="alternatives().length > 0"
        [disabled]="isDisabled()"
        [attr.aria-invalid]="hasErrors() || null"
        (change)="setValue(box.checked)"
      />
      </span>
    } @else {
      <span class="muted">{{ shownText() }}</span>
    }
    <field-notes [of]="this" />
  `,
})
export class BoolEditComponent extends FormFieldBase<boolean> {
  readonly checkbox = input(false, { transform: booleanAttribute });
  /** The words for the two values. */
  readonly textualValueKeys = input({ checked: 'generic.yes', unchecked: 'generic.no' });
  override readonly line = input(true, { transform: booleanAttribute });

  protected override differenceText(): string {
    return this.texts.getTranslation('generic.multiselect.val1AndVal2', [
      this.textOf(true),
      this.textOf(false),
    ]);
  }

  override textOf(value: boolean | undefined): string {
    const { checked, unchecked } = this.textualValueKeys();
    return this.texts.getTranslation(value ? checked : unchecked);
  }
}
