import { Component, computed, inject } from '@angular/core';
import { UserClientService } from '#api/clients/entities';
import { UserAuthenticatedDeviceRowClientService } from '#api/clients/user-security';
import { ApiClientService } from '#api/contract/api-client';
import { DaoQueryRequest } from '#api/contract/entities';
import { LoginService } from '#api/contract/login';
import {
  ResetAuthenticatedDevicesRequest,
  UserAuthenticatedDeviceRequest,
  UserAuthenticatedDeviceRow,
} from '#api/messages/user-security';
import { TranslateService } from '#foundation/contract/texts';
import { UsedLanguage } from '#ui/frame/contract/language';
import { injectRequest } from '#ui/frame/shared/request';
import { DialogService } from '#ui/widgets/dialog';
import { TooltipDirective } from '#ui/widgets/tooltip';
import { TranslatePipe } from '#ui/widgets/translate';
import { followRows } from '../follow-rows';
import { SettingComponent } from '../shared/setting.component';

/** Where the user is logged in; a lost device is locked out here. */
@Component({
  selector: 'known-devices',
  imports: [SettingComponent, TooltipDirective, TranslatePipe],
  host: { class: 'settings' },
  template: `
    <ui-setting label="settings.devices" hint="settings.devices.hint">
      @if (others().length > 1) {
        <button class="btn" type="button" [disabled]="request.running()" (click)="removeAll()">{{ 'settings.devices.removeAll' | translate }}</button>
      }
    </ui-setting>
    @for (device of devices(); track device.id) {
      <ui-setting [text]="device.name" [note]="device.note">
        @if (!device.current) {
          <button
            class="btn btn-icon btn-quiet"
            type="button"
            [text-tooltip]="('settings.devices.remove' | translate) + ': ' + device.name"
            [disabled]="request.running()"
            (click)="remove([device.id])"
          >
            <i class="icon icon-logout" aria-hidden="true"></i>
          </button>
        }
      </ui-setting>
    }
  `,
})
export class KnownDevicesComponent {
  private readonly api = inject(ApiClientService);
  private readonly texts = inject(TranslateService);
  private readonly dialogs = inject(DialogService);
  protected readonly request = injectRequest();
  private readonly language = inject(UsedLanguage);

  private readonly userId = inject(LoginService).user.value?.userId ?? 0;
  private readonly rows = followRows(
    () =>
      new UserAuthenticatedDeviceRowClientService(this.api).observeQuery(
        DaoQueryRequest.of({ request: UserAuthenticatedDeviceRequest.of({ userId: this.userId }) }),
      ),
    UserAuthenticatedDeviceRow,
  );
  protected readonly devices = computed(() =>
    (this.rows() ?? []).map((row) => ({
      id: row.userAuthenticatedDevice?.deviceId ?? 0,
      current: row.currentDevice,
      name: this.nameOf(row),
      note: this.describe(row),
    })),
  );
  protected readonly others = computed(() => this.devices().filter(({ current }) => !current));

  protected async removeAll(): Promise<void> {
    const confirmed = await this.dialogs.ask({
      title: this.texts.getTranslation('settings.devices.removeAll.question'),
      text: this.texts.getTranslation('settings.devices.removeAll.text'),
      confirm: this.texts.getTranslation('settings.devices.removeAll'),
      cancel: this.texts.getTranslation('generic.cancel'),
      tone: 'danger',
    });
    if (confirmed) await this.remove(this.others().map(({ id }) => id));
  }

  /** Nobody may believe that a lost phone is locked out when it isn't. */
  protected async remove(ids: readonly number[]): Promise<void> {
    await this.request.run(async () => {
      const request = ResetAuthenticatedDevicesRequest.of({ ids: [...ids] });
      const { errorsByDeviceId } = await new UserClientService(this.api).resetAuthenticatedDevices(request);
      const wrong = [...(errorsByDeviceId ?? [])].map(([id, error]) => {
        const name = this.devices().find((device) => device.id === id)?.name ?? id;
        return `${name}: ${error}`;
      });
      if (wrong.length) throw wrong.join('\n');
    }, 'settings.devices.failed');
  }

  private nameOf({ userAuthenticatedDevice: device }: UserAuthenticatedDeviceRow): string {
    const parts = [device?.lastLoginClientInfo, device?.lastLoginExecutedOn];
    return (
      parts.filter(Boolean).join(', ') ||
      device?.lastLoginDeviceType ||
      this.texts.getTranslation('settings.devices.unknown')
    );
  }

  private describe({ userAuthenticatedDevice: device, currentDevice }: UserAuthenticatedDeviceRow): string {
    this.language();
    if (currentDevice) return this.texts.getTranslation('settings.devices.current');
    const date = device?.lastOnlineAt ?? device?.lastLoginAt;
    const when = date?.toLocaleString(this.texts.getUsedLocale(), {
      dateStyle: 'medium',
      timeStyle: 'short',
    });
    if (!when) return '';
    return this.texts.getTranslation('settings.devices.last', [
      [when, device?.lastLoginIp].filter(Boolean).join(', '),
    ]);
  }
}
