import { Component, computed, effect, inject, untracked } from '@angular/core';
import { LoginService } from '#api/contract/login';
import { BoolEditComponent } from '#ui/forms/fields/bool-edit.component';
import { FormFieldBase } from '#ui/forms/fields/form-field';
import { FormStateDirective } from '#ui/forms/fields/form-state.directive';
import { RightsService } from '#ui/frame/contract/rights';

/** Whether a new address book is for its maker alone; not everybody may make others. */
@Component({
  selector: 'private-edit',
  imports: [BoolEditComponent],
  template: '<bool-edit [field]="field()" [disabled]="!isNew() || !mayShare" />',
})
export class PrivateEditComponent extends FormFieldBase<boolean> {
  private readonly around = inject(FormStateDirective).state;
  protected readonly isNew = computed(() => this.around().mode() === 'Create');
  protected readonly mayShare = inject(RightsService).hasRight('CreatePublicAddressBooks');

  constructor() {
    super();
    const { user } = inject(LoginService);
    effect(() => {
      if (!this.isNew()) return;
      const isPrivate = !!this.current();
      untracked(() => {
        if (!isPrivate && !this.mayShare) this.setValue(true);
        // What is private can't be somebody else's.
        if (isPrivate) this.around().field('userId').set(user.value?.userId);
      });
    });
  }
}
