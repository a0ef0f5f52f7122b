import { Component, computed, inject } from '@angular/core';
import type { UserResponse } from '#api/messages/user-administration';
import { FormStateDirective } from '#ui/forms/fields/form-state.directive';
import { TranslatePipe } from '#ui/widgets/translate';
import { emailCodesOf } from './security-actions';

/** Says of several users how far they have codes by mail, or may have them. */
@Component({
  selector: 'users-mfa',
  imports: [TranslatePipe],
  template: `
    @if (state(); as state) { <p class="muted">{{ 'component.user-mfa.multi.' + state | translate }}</p> }
  `,
})
export class UsersMfaComponent {
  private readonly form = inject(FormStateDirective).state;
  protected readonly state = computed(() => emailCodesOf(this.form().objects() as readonly UserResponse[]));
}
