import { Component, computed, inject, input } from '@angular/core';
import type { EntityAppSettings } from '#ui/forms/contract/entity-screen';
import { OptionEditComponent } from '#ui/forms/fields/option-edit.component';
import { AppRef } from '#ui/frame/contract/layout';

/** A list that is made for a field has the effect that this field is about. */
@Component({
  selector: 'number-list-type',
  imports: [OptionEditComponent],
  template: '<option-edit [field]="field()" [disabled]="disabled() || isGiven()" />',
})
export class NumberListTypeComponent {
  readonly field = input.required<string>();
  readonly labelKey = input<string>();
  readonly labelDescriptionKey = input<string>();
  readonly disabled = input(false);

  private readonly app: AppRef<EntityAppSettings<{ readonly numberListType?: string }>> = inject(AppRef);
  protected readonly isGiven = computed(() => {
    const { createName, filter } = this.app.appSettings();
    return createName !== undefined && !!filter.numberListType;
  });
}
