import { Component, computed, inject, signal } from '@angular/core';
import { UserClientService } from '#api/clients/entities';
import { ApiClientService } from '#api/contract/api-client';
import { LoginService } from '#api/contract/login';
import { DaoUpdateRequest } from '#api/messages/data-access';
import { UserRequest } from '#api/messages/user-administration';
import { User } from '#api/messages/users';
import { getLogger } from '#foundation/contract/logging';
import { AppRef } from '#ui/frame/contract/layout';
import { NotificationService } from '#ui/frame/contract/notifications';
import { TranslatePipe } from '#ui/widgets/translate';

interface Problem {
  readonly place: 'old' | 'new' | 'again';
  readonly key: string;
}

/** The server names what is wrong; all else is about the new password. */
const problems: Readonly<Record<string, Problem>> = {
  wrongOldPassword: { place: 'old', key: 'settings.password.wrong' },
  passwordRules: { place: 'new', key: 'settings.password.weak' },
};

const log = getLogger('PasswordChange');

/** Whoever changes the password has to know the old one. */
@Component({
  selector: 'password-change',
  imports: [TranslatePipe],
  template: `
    <form class="stack" (submit)="$event.preventDefault(); save()">
      @for (field of fields; track field.place) {
        @let wrong = problem()?.place === field.place;
        <div class="field">
          <label [for]="'password-' + field.place">{{ field.label | translate }}</label>
          <input
            #input
            class="input"
            type="password"
            [id]="'password-' + field.place"
            [autocomplete]="field.autocomplete"
            [attr.aria-invalid]="wrong || null"
            [attr.aria-describedby]="wrong ? 'password-problem' : null"
            (input)="type(field.place, input.value)"
          />
          @if (wrong) {
            <span class="error" id="password-problem" role="alert">{{ problem()!.key | translate }}</span>
          }
        </div>
      }
      <label class="choice">
        <input #others class="check" type="checkbox" checked />
        {{ 'login.resetOtherDevices' | translate }}
      </label>
      <button class="btn btn-solid" type="submit" [disabled]="!complete() || sending()" (click)="ends = others.checked">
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
    { place: 'old', label: 'settings.password.old', autocomplete: 'current-password' },
    { place: 'new', label: 'login.newPassword', autocomplete: 'new-password' },
    { place: 'again', label: 'login.passwordAgain', autocomplete: 'new-password' },
  ] as const;
  private readonly values = signal({ old: '', new: '', again: '' });
  protected readonly complete = computed(() => Object.values(this.values()).every(Boolean));
  protected readonly problem = signal<Problem | undefined>(undefined);
  protected readonly sending = signal(false);
  /** Other devices have to log in again. */
  protected ends = true;

  constructor() {
    this.app.setTitle('settings.password.change');
    this.app.setLayoutingPreferences({
      sizes: [{ width: 340 }],
      preferPopupPlacement: ['BottomRightAligned'],
    });
  }

  protected type(place: Problem['place'], text: string): void {
    this.values.update((values) => ({ ...values, [place]: text }));
    this.problem.set(undefined);
  }

  protected async save(): Promise<void> {
    const { old: oldPassword, new: newPassword, again } = this.values();
    if (newPassword !== again) {
      this.problem.set({ place: 'again', key: 'login.passwordNotSameError' });
      return;
    }
    this.sending.set(true);
    try {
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
      const code = answer.globalErrors?.errors?.[0]?.message ?? '';
      this.problem.set(problems[code] ?? { place: 'new', key: 'settings.password.refused' });
    } catch (error) {
      log.reason('Change the password', error)();
      this.notifications.publishError(error, { key: 'settings.password.failed' });
    } finally {
      this.sending.set(false);
    }
  }
}
