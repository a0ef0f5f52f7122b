/*
 * Shows warnings about a user's second factors, the list of those factors and the authenticated
 * devices, each with a button to log it out. All of it is derived from the first object of the
 * form, which this code doesn't change. Devices that were logged out are therefore remembered in a
 * signal of their own and filtered from the list, so they vanish without the form being loaded
 * again.
 */
import { Component, computed, inject, signal } from '@angular/core';
import { UserClientService } from '../../../api/clients/entities';
import { ApiClientService } from '../../../api/contract/api-client';
import type { Data } from '../../../api/contract/messages';
import type { UserResponse } from '../../../api/messages/user-administration';
import { ResetAuthenticatedDevicesRequest } from '../../../api/messages/user-security';
import { getLogger } from '../../../foundation/contract/logging';
import { DateHelper } from '../../../foundation/format/dates';
import { FormStateDirective } from '../../forms/fields/form-state.directive';
import { NotificationService } from '../../notifications/contract/notifications';
import {
  type SecondFactorKind,
  SecondFactorListComponent,
} from '../../settings/shared/second-factor-list.component';
import { TranslatePipe } from '../../widgets/translate';

const log = getLogger('SecondFactors');

/** With what a user proves to be the one, and where they are logged in. */
@Component({
  selector: 'user-second-factors',
  imports: [SecondFactorListComponent, TranslatePipe],
  template: `
    @if (issues(); as issues) { <p class="banner tone-warning">{{ issues }}</p> }
    @if (user()?.user?.id; as id) {
      <second-factor-list
        hint="user.mfa.hint"
        [userId]="id"
        [mayChange]="mayChange()"
        [mailAllowed]="user()?.mfaEmailAuthenticationMethodsAllowed !== false"
        [mailAddress]="user()?.personAddress?.email"
      />
    }
    @for (device of devices(); track device.id) {
      <div class="setting">
        <span>
          {{ device.name }}
          <small class="muted">{{ device.lastSeen }}</small>
        </span>
        <button class="btn btn-s" type="button" [disabled]="busy()" (click)="logOut(device.id)">
          {{ 'user.device.logOut' | translate }}
        </button>
      </div>
    }
  `,
  styles: ':host, small { display: block; }',
})
export class SecondFactorsComponent {
  private readonly users = new UserClientService(inject(ApiClientService));
  private readonly notifications = inject(NotificationService);
  private readonly form = inject(FormStateDirective).state;
  protected readonly user = computed(() => this.form().objects()[0] as Data<UserResponse> | undefined);

  protected readonly busy = signal(false);
  /** Gone here before the server says so. */
  private readonly ended = signal<readonly number[]>([]);
  /**
   * No issues give an empty string, which keeps the banner out of the template.
   */
  protected readonly issues = computed(() => (this.user()?.mfaIssues ?? []).join('\n'));
  /**
   * Each kind follows its own flag; while there is no user both flags are undefined and the list
   * is empty.
   */
  protected readonly mayChange = computed((): readonly SecondFactorKind[] => {
    const { writeMfaOtpAllowed, writeMfaEmailAllowed } = this.user() ?? {};
    return [
      ...(writeMfaOtpAllowed ? ['Otp' as const] : []),
      ...(writeMfaEmailAllowed ? ['Email' as const] : []),
    ];
  });
  /**
   * An empty client info counts as none because of ||, so such a device is named by its user
   * agent.
   */
  protected readonly devices = computed(() => {
    const { authenticatedDeviceEnabled, authenticatedDevices } = this.user() ?? {};
    // With the feature switched off no devices are shown, even if the user still has some.
    return (authenticatedDeviceEnabled ? (authenticatedDevices ?? []) : [])
      .filter((device) => device !== undefined)
      .filter(({ id }) => !this.ended().includes(id))
      .map(({ id, lastLoginClientInfo, lastLoginUserAgent, lastOnlineAt }) => ({
        id,
        name: lastLoginClientInfo || lastLoginUserAgent,
        lastSeen: lastOnlineAt && DateHelper.formatDateTime(lastOnlineAt),
      }));
  });

  /**
   * One busy flag disables the buttons of all devices while a request runs, so that they go out
   * one at a time.
   */
  protected async logOut(id: number): Promise<void> {
    this.busy.set(true);
    try {
      const request = ResetAuthenticatedDevicesRequest.of({ ids: [id] });
      const { errorsByDeviceId } = await this.users.resetAuthenticatedDevices(request);
      // The request can succeed as a whole and still refuse a device: the response maps device ids
      // to the translation key of the reason.
      const refused = errorsByDeviceId?.get(id);
      if (refused) this.notifications.publishWarn([{ key: refused }]);
      else this.ended.update((ended) => [...ended, id]);
    } catch (error) {
      // The template doesn't wait for the promise, so a failure ends here, in the log and in a
      // notification, and the device stays listed.
      log.reason('Log out a device', error)();
      this.notifications.publishError(error, { key: 'user.device.logOut' });
    } finally {
      this.busy.set(false);
    }
  }
}
