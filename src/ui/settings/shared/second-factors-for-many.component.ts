import { Component, computed, inject, signal } from '@angular/core';
import { UserAuthenticationMethodActionClientService } from '../../../api/clients/user-security';
import { ApiClientService } from '../../../api/contract/api-client';
import type { Data } from '../../../api/contract/messages';
import type { UserResponse } from '../../../api/messages/user-administration';
import { UserEmailAuthenticationForUserRequest } from '../../../api/messages/user-lists';
import { TranslateService } from '../../../foundation/contract/texts';
import { FormStateDirective } from '../../forms/fields/form-state.directive';
import { NotificationService } from '../../notifications/contract/notifications';
import { DialogService } from '../../widgets/dialog';
import { TranslatePipe } from '../../widgets/translate';

const hasOwnAddress = ({ personAddress, emailAuthMethods }: Data<UserResponse>) =>
  !!emailAuthMethods?.some((method) => method?.email === personAddress?.email);

/** Gives several users at once a second factor: codes that come to their own e-mail address. */
@Component({
  selector: 'second-factors-for-many',
  imports: [TranslatePipe],
  template: `
    <p class="muted">{{ 'user.mfaForMany.' + situation() | translate }}</p>
    @if (situation() === 'none' || situation() === 'some') {
      <label class="choice">
        <input #autoSend class="check" type="checkbox" checked />{{ 'user.mfaForMany.autoSend' | translate }}
      </label>
      <label class="choice">
        <input #sendInfo class="check" type="checkbox" checked />{{ 'user.mfaForMany.sendInfo' | translate }}
      </label>
      <label class="choice" [hidden]="!hasDevices()">
        <input #resetDevices class="check" type="checkbox" />{{ 'user.mfaForMany.resetDevices' | translate }}
      </label>
      <button
        class="btn"
        type="button"
        [disabled]="busy()"
        (click)="
          create({
            autoSend: autoSend.checked,
            sendInfo: sendInfo.checked,
            resetDevices: hasDevices() && resetDevices.checked
          })
        "
      >
        {{ 'user.mfaForMany.create' | translate }}
      </button>
    }
  `,
  styles: ':host { display: grid; gap: var(--space-2); justify-items: start; }',
})
export class SecondFactorsForManyComponent {
  private readonly form = inject(FormStateDirective).state;
  private readonly users = computed(() => this.form().objects() as readonly Data<UserResponse>[]);
  private readonly dialogs = inject(DialogService);
  private readonly texts = inject(TranslateService);
  private readonly notifications = inject(NotificationService);
  private readonly actions = new UserAuthenticationMethodActionClientService(inject(ApiClientService));
  protected readonly busy = signal(false);
  protected readonly hasDevices = computed(() =>
    this.users().some((user) => user.authenticatedDeviceEnabled),
  );
  protected readonly situation = computed(() => {
    const users = this.users();
    if (users.every(hasOwnAddress)) return 'all';
    if (users.some((user) => !user.writeMfaEmailAllowed)) return 'forbidden';
    return users.some(hasOwnAddress) ? 'some' : 'none';
  });

  protected async create(options: Partial<UserEmailAuthenticationForUserRequest>): Promise<void> {
    const text = (key: string) => this.texts.getTranslation(key);
    const confirmed = await this.dialogs.ask({
      title: this.texts.getTranslation('user.mfaForMany.question', [this.users().length]),
      text: text('user.mfaForMany.none'),
      confirm: text('user.mfaForMany.create'),
      cancel: text('generic.cancel'),
    });
    if (!confirmed || this.busy()) return;
    this.busy.set(true);
    const title = { key: 'settings.secondFactor.failed' };
    const userIds = this.users().map(({ user }) => user?.id ?? 0);
    try {
      const request = UserEmailAuthenticationForUserRequest.of({ ...options, userIds });
      const { noEmailAddress, insufficientRights } = await this.actions.createEmailAuth(request);
      const problems = [
        ...this.describe('user.mfaForMany.noAddress', noEmailAddress),
        ...this.describe('user.mfaForMany.noRight', insufficientRights),
      ];
      if (problems.length) this.notifications.publishError(problems.join('\n'), title);
    } catch (error) {
      this.notifications.publishError(error, title);
    } finally {
      this.busy.set(false);
    }
  }

  private describe(key: string, ids: readonly (number | undefined)[] = []): string[] {
    const names = this.users().flatMap(({ user }) => (ids.includes(user?.id) ? (user?.loginName ?? []) : []));
    return ids.length ? [this.texts.getTranslation(key, [names.join(', ')])] : [];
  }
}
