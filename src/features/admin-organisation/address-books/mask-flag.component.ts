import { Component, computed, input } from '@angular/core';
import { BoolEditComponent } from '#ui/forms/fields/bool-edit.component';
import { FormFieldBase } from '#ui/forms/fields/form-field';

/** One bit of a number, as a switch; the others stay as they are. */
@Component({
  selector: 'mask-flag',
  imports: [BoolEditComponent],
  template: `
    <bool-edit
      [labelKey]="labelKey()"
      [modify]="editing()"
      [disabled]="isDisabled()"
      [value]="isSet()"
      (valueChange)="set(!!$event)"
    />
  `,
})
export class MaskFlagComponent extends FormFieldBase<number> {
  readonly mask = input.required<number>();
  protected readonly isSet = computed(() => ((this.current() ?? 0) & this.mask()) !== 0);

  protected set(on: boolean): void {
    const value = this.current() ?? 0;
    this.setValue(on ? value | this.mask() : value & ~this.mask());
  }
}
