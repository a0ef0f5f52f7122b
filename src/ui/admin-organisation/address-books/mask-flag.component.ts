/*
 * Shows whether a bit of the form field's number is set, as a switch while editing and as a yes or
 * no text otherwise. The number itself stays with the base class. Reading tests it against the
 * mask, and each change hands back a whole new number.
 */
import { booleanAttribute, Component, computed, input } from '@angular/core';
import { FormFieldBase } from '../../forms/fields/form-field';
import { FieldLabelComponent, FieldNotesComponent } from '../../forms/fields/parts';

/** One bit of a number, as a switch; the others stay as they are. */
@Component({
  selector: 'mask-flag',
  imports: [FieldLabelComponent, FieldNotesComponent],
  template: `
    <field-label [of]="this" />
    @if (editing()) {
      <input
        #box
        type="checkbox"
        class="switch"
        role="switch"
        [id]="id"
        [checked]="isSet()"
        [disabled]="isDisabled()"
        (change)="set(box.checked)"
      />
    } @else {
      <span class="muted">{{ shownText() }}</span>
    }
    <field-notes [of]="this" />
  `,
})
export class MaskFlagComponent extends FormFieldBase<number> {
  readonly mask = input.required<number>();
  override readonly line = input(true, { transform: booleanAttribute });
  protected readonly isSet = computed(() => ((this.current() ?? 0) & this.mask()) !== 0);

  override textOf(value: number | undefined): string {
    return this.texts.getTranslation((value ?? 0) & this.mask() ? 'generic.yes' : 'generic.no');
  }

  protected set(on: boolean): void {
    const value = this.current() ?? 0;
    // With a value of 6 and a mask of 4, switching off gives 6 & ~4 = 2, and switching on again
    // gives 2 | 4 = 6.
    this.setValue(on ? value | this.mask() : value & ~this.mask());
  }
}
