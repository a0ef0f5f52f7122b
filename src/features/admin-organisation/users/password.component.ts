import { Component, computed, effect, inject } from '@angular/core';
import type { UserResponse } from '#api/messages/user-administration';
import { UnifiedSettingsService } from '#features/settings/contract/settings-app';
import type { FormState } from '#ui/forms/contract/form-state';
import { BoolEditComponent } from '#ui/forms/fields/bool-edit.component';
import { FormStateDirective } from '#ui/forms/fields/form-state.directive';
import { TextEditComponent } from '#ui/forms/fields/text-edit.component';
import { TranslatePipe } from '#ui/widgets/translate';
import { asker, mayChangeMailPassword, mayChangePassword } from './may-change';

/** A new password to log in with. Whoever changes the own one has to know the old one. */
@Component({
  selector: 'user-password',
  imports: [BoolEditComponent, TextEditComponent, TranslatePipe],
  template: `
    @if (allowed()) {
      @if (rules(); as rules) { <p class="muted">{{ rules }}</p> }
      @if (isSelf()) { <text-edit field="oldPassword" password /> }
      <text-edit field="newPassword" password />
      <text-edit field="newPasswordRepeated" password />
      <bool-edit field="keepOtherDevices" />
    } @else if (form().mode() === 'View' && form().content().editAllowed) {
      <p class="muted">{{ 'user.password.hint' | translate }}</p>
    } @else if (isSelf()) {
      <button class="btn" type="button" (click)="settings.open('accountSettingsInner')">
        {{ 'user.password.inSettings' | translate }}
      </button>
    }
  `,
  styles: `
    :host { display: grid; gap: var(--space-3); }
    .btn { width: fit-content; }
  `,
})
export class PasswordComponent {
  protected readonly form = inject(FormStateDirective).state;
  private readonly asker = asker();
  protected readonly settings = inject(UnifiedSettingsService);

  protected readonly isSelf = computed(() => {
    const [user, ...others] = this.form().objects() as readonly UserResponse[];
    return !others.length && !!user?.user?.id && user.user.id === this.asker().user?.userId;
  });
  protected readonly rules = computed(
    () => (this.form().objects()[0] as UserResponse | undefined)?.passwordRules,
  );
  protected readonly allowed = computed(
    () => this.form().modify() && mayChangePassword(this.form().objects(), this.asker()),
  );

  constructor() {
    effect((onCleanup) => {
      const form: FormState = this.form();
      const isMissing =
        this.isSelf() && !!form.value('newPassword') && !form.value<string>('oldPassword')?.trim();
      form.refuse('oldPassword', isMissing ? { required: true } : undefined);
      onCleanup(() => form.refuse('oldPassword', undefined));
    });
  }
}

/** A new password for the mailbox. */
@Component({
  selector: 'user-mail-password',
  imports: [TextEditComponent],
  template: `
    @if (allowed()) {
      <text-edit field="newMailPassword" password />
      <text-edit field="newMailPasswordRepeated" password />
    }
  `,
  styles: ':host { display: grid; gap: var(--space-3); }',
})
export class MailPasswordComponent {
  private readonly form = inject(FormStateDirective).state;
  private readonly asker = asker();
  protected readonly allowed = computed(
    () => this.form().modify() && mayChangeMailPassword(this.form().objects(), this.asker()),
  );
}
