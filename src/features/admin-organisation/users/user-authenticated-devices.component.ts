import { Component, computed, inject, signal } from '@angular/core';
import { UserClientService } from '#api/clients/entities';
import { UserAuthenticatedDeviceRowClientService } from '#api/clients/user-security';
import { ApiClientService } from '#api/contract/api-client';
import { DaoQueryRequest } from '#api/contract/entities';
import type { UserResponse } from '#api/messages/user-administration';
import {
  ResetAuthenticatedDevicesRequest,
  UserAuthenticatedDeviceRequest,
  UserAuthenticatedDeviceRow,
} from '#api/messages/user-security';
import { getLogger } from '#foundation/contract/logging';
import { TranslateService } from '#foundation/contract/texts';
import { FormStateDirective } from '#ui/forms/fields/form-state.directive';
import { FeedbackDisplayComponent } from '#ui/forms/shared/feedback-display.component';
import { DialogService } from '#ui/widgets/dialog';
import { TranslatePipe } from '#ui/widgets/translate';
import { asker, mayChangePassword } from './may-change';

const log = getLogger('ForgetDevices');

/** Logs a user out wherever they are, such as after a theft. */
@Component({
  selector: 'user-authenticated-devices',
  imports: [FeedbackDisplayComponent, TranslatePipe],
  host: { class: 'stack' },
  template: `
    @if (writeAllowed()) {
      <button class="btn" type="button" [attr.aria-busy]="busy()" [disabled]="busy()" (click)="resetAuthenticatedDevices()">
        <i class="icon icon-logout" aria-hidden="true"></i>{{ 'component.user-authenticated-devices' | translate }}
      </button>
    }
    @if (errors(); as errors) {
      <feedback-display
        allowClose
        colorMode="error"
        messageKey="settings.devices.failed"
        [additionalMessage]="errors"
        (onClose)="this.errors.set('')"
      />
    }
  `,
  styles: ':host { align-items: flex-start; }',
})
export class UserAuthenticatedDevicesComponent {
  private readonly api = inject(ApiClientService);
  private readonly dialogs = inject(DialogService);
  private readonly texts = inject(TranslateService);
  private readonly form = inject(FormStateDirective).state;
  private readonly asker = asker();

  protected readonly busy = signal(false);
  /** A line for each device that is still logged in. */
  protected readonly errors = signal('');
  private readonly response = computed(() => this.form().objects()[0] as UserResponse | undefined);
  protected readonly writeAllowed = computed(() => {
    const response = this.response();
    return !!response && mayChangePassword([response], this.asker());
  });

  protected async resetAuthenticatedDevices(): Promise<void> {
    const confirmed = await this.dialogs.ask({
      title: this.texts.getTranslation('component.user-authenticated-devices.confirm'),
      text: this.texts.getTranslation('component.user-authenticated-devices.description'),
      confirm: this.texts.getTranslation('component.user-authenticated-devices'),
      cancel: this.texts.getTranslation('generic.cancel'),
      tone: 'danger',
    });
    if (!confirmed) return;
    this.errors.set('');
    this.busy.set(true);
    try {
      const devices = await this.otherDevices();
      const request = ResetAuthenticatedDevicesRequest.of({
        ids: devices.map((device) => device.deviceId),
      });
      const { errorsByDeviceId } = await new UserClientService(this.api).resetAuthenticatedDevices(request);
      const nameOf = (id: number) =>
        devices.find((device) => device.deviceId === id)?.lastLoginClientInfo || id;
      this.errors.set(
        [...(errorsByDeviceId ?? [])].map(([id, error]) => `${nameOf(id)}: ${error}`).join('\n'),
      );
    } catch (error) {
      log.reason('Forget devices', error)();
      this.errors.set(this.texts.getTranslation('generic.err'));
    } finally {
      this.busy.set(false);
    }
  }

  /** All but the one that this runs on. */
  private async otherDevices() {
    const request = UserAuthenticatedDeviceRequest.of({ userId: this.response()?.user?.id });
    const service = new UserAuthenticatedDeviceRowClientService(this.api);
    const { full = [] } = await service.query(DaoQueryRequest.of({ request }));
    return full.flatMap((row) =>
      row instanceof UserAuthenticatedDeviceRow && !row.currentDevice
        ? (row.userAuthenticatedDevice ?? [])
        : [],
    );
  }
}
