import { Component, computed, inject, signal } from '@angular/core';
import { UserClientService } from '#api/clients/entities';
import { ApiClientService } from '#api/contract/api-client';
import { LoginService } from '#api/contract/login';
import { DaoUpdateRequest } from '#api/messages/data-access';
import { UserRequest } from '#api/messages/user-administration';
import { User } from '#api/messages/users';
import { AppRef } from '#ui/frame/contract/layout';
import { NotificationService } from '#ui/frame/contract/notifications';
import { injectRequest } from '#ui/frame/shared/request';
import { TranslatePipe } from '#ui/widgets/translate';
import { passwordRefusals } from '../shared/password-refusals';

type Place = 'oldPassword' | 'newPassword' | 'newPasswordRepeated';

interface Problem {
  readonly field: Place;
  readonly messageKey: string;
}

/** Whoever changes the password has to know the old one. */
@Component({
  selector: 'password-change',
  imports: [TranslatePipe],
  template: `
    <form class="stack" (submit)="$event.preventDefault(); save()">
      @for (field of fields; track field.place) {
        @let wrong = problem()?.field === field.place;
        <div class="field">
          <label [for]="'password-' + field.place">{{ field.label | translate }}</label>
          <input
            #input
            class="input"
            type="password"
            [id]="'password-' + field.place"
            [readOnly]="request.running()"
            [autocomplete]="field.autocomplete"
            [attr.aria-invalid]="wrong || null"
            [attr.aria-describedby]="wrong ? 'password-problem' : null"
            (input)="type(field.place, input.value)"
          />
          @if (wrong) {
            <span class="error" id="password-problem" role="alert">{{ problem()!.messageKey | translate }}</span>
          }
        </div>
      }
      <label class="choice">
        <input #others class="check" type="checkbox" checked />
        {{ 'login.resetOtherDevices' | translate }}
      </label>
      <button class="btn btn-solid" type="submit" [disabled]="!complete() || request.running()" (click)="ends = others.checked">
        {{ 'settings.password.change' | translate }}
      </button>
    </form>
  `,
  styles: ':host { padding: 0 var(--space-4) var(--space-4); } .stack { --gap: var(--space-3); }',
})
export class PasswordChangeComponent {
  private readonly app = inject(AppRef);
  private readonly users = new UserClientService(inject(ApiClientService));
  private readonly login = inject(LoginService);
  private readonly notifications = inject(NotificationService);

  protected readonly fields = [
    { place: 'oldPassword', label: 'settings.password.old', autocomplete: 'current-password' },
    { place: 'newPassword', label: 'login.newPassword', autocomplete: 'new-password' },
    { place: 'newPasswordRepeated', label: 'login.passwordAgain', autocomplete: 'new-password' },
  ] as const;
  private readonly values = signal({ oldPassword: '', newPassword: '', newPasswordRepeated: '' });
  protected readonly complete = computed(() => Object.values(this.values()).every(Boolean));
  protected readonly problem = signal<Problem | undefined>(undefined);
  protected readonly request = injectRequest();
  /** Other devices have to log in again. */
  protected ends = true;

  constructor() {
    this.app.setTitle('settings.password.change');
    this.app.setLayoutingPreferences({
      sizes: [{ width: 340 }],
      preferPopupPlacement: ['BottomRightAligned'],
    });
  }

  protected type(place: Place, text: string): void {
    this.values.update((values) => ({ ...values, [place]: text }));
    this.problem.set(undefined);
  }

  protected async save(): Promise<void> {
    const { newPassword, newPasswordRepeated, oldPassword } = this.values();
    if (newPassword !== newPasswordRepeated) {
      this.problem.set({ field: 'newPasswordRepeated', messageKey: 'login.passwordNotSameError' });
      return;
    }
    await this.request.run(async () => {
      const userId = this.login.user.value?.userId ?? 0;
      const answer = await this.users.update(
        DaoUpdateRequest.of({
          requestType: 'Update',
          ids: [userId],
          updateData: new User(),
          request: UserRequest.of({
            oldPassword,
            newPassword,
            resetOtherDevicesWithPasswordChange: this.ends,
          }),
        }),
      );
      if (answer.success) {
        this.notifications.publishInfo([{ key: 'settings.password.done' }]);
        this.app.close();
        return;
      }
      const refusals: Readonly<Record<string, Problem>> = passwordRefusals;
      const known = refusals[answer.globalErrors?.errors?.[0]?.message ?? ''];
      // All else is about the new password.
      this.problem.set(known ?? { field: 'newPassword', messageKey: 'settings.password.refused' });
    }, 'settings.password.failed');
  }
}
