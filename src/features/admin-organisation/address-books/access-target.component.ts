import { Component, computed, inject } from '@angular/core';
import { FormFieldBase } from '#ui/forms/fields/form-field';
import { FormStateDirective } from '#ui/forms/fields/form-state.directive';
import { LookupEditComponent } from '#ui/forms/fields/lookup-edit.component';

/** Whom an entry of the access rights is about; what holds for everyone names nobody. */
@Component({
  selector: 'access-target',
  imports: [LookupEditComponent],
  host: { '[style.display]': `everyone() ? 'none' : null` },
  template: '@if (!everyone()) { <lookup-edit [field]="field()" /> }',
})
export class AccessTargetComponent extends FormFieldBase<number> {
  private readonly around = inject(FormStateDirective).state;
  protected readonly everyone = computed(() =>
    this.around().value<boolean>((this.field() ?? '').replace(/\w+$/, 'everyone')),
  );
}
