import { Component, computed, inject, signal } from '@angular/core';
import { ThirdPartyLoginClientService } from '#api/clients/third-party-login';
import { ApiClientService } from '#api/contract/api-client';
import {
  ThirdPartyLoginAuthenticateDeviceQueryContent,
  ThirdPartyLoginDeclineDeviceQueryContent,
  ThirdPartyLoginGetDeviceInfoQueryContent,
  type ThirdPartyLoginGetDeviceInfoResponseContent,
} from '#api/messages/login-flow';
import { DateHelper } from '#foundation/contract/dates';
import { AppRef } from '#ui/frame/contract/layout';
import { NotificationService } from '#ui/frame/contract/notifications';
import { TranslatePipe } from '#ui/widgets/translate';
import type { LoginOtherDeviceSettings } from './login-other-device-app';

/** Asks whether the device that shows the code may log in as this user. */
@Component({
  selector: 'login-other-device',
  imports: [TranslatePipe],
  host: { class: 'stack' },
  template: `
    <p>{{ 'otherDevice.question' | translate }}</p>
    @if (device(); as found) {
      <dl>
        <dt>{{ 'otherDevice.device' | translate }}</dt>
        <dd>{{ found.clientInfo }}</dd>
        <dt>{{ 'otherDevice.address' | translate }}</dt>
        <dd>{{ found.clientIp }}</dd>
        <dt>{{ 'otherDevice.since' | translate }}</dt>
        <dd>{{ since() }}</dd>
      </dl>
    }
    <div class="line">
      <button class="btn" type="button" [disabled]="!device()" (click)="answer(false)">
        {{ 'otherDevice.decline' | translate }}
      </button>
      <button class="btn btn-solid push" type="button" [disabled]="!device()" (click)="answer(true)">
        {{ 'otherDevice.allow' | translate }}
      </button>
    </div>
  `,
  styles: ':host { padding: var(--space-3); }',
})
export class LoginOtherDeviceComponent {
  private readonly app: AppRef<LoginOtherDeviceSettings> = inject(AppRef);
  private readonly client = new ThirdPartyLoginClientService(inject(ApiClientService));
  private readonly notifications = inject(NotificationService);
  private readonly loginUuid = this.app.appSettings().loginUuid;

  protected readonly device = signal<ThirdPartyLoginGetDeviceInfoResponseContent | undefined>(undefined);
  protected readonly since = computed(() => DateHelper.formatTime(new Date(this.device()?.timestamp ?? 0)));

  constructor() {
    this.app.setTitle('otherDevice.title', undefined, 'icon-lock');
    this.app.setLayoutingPreferences({ sizes: [{ width: 340 }] });
    const { loginUuid } = this;
    void this.run(async () => {
      this.device.set(
        await this.client.getDeviceInfo(ThirdPartyLoginGetDeviceInfoQueryContent.of({ loginUuid })),
      );
    });
  }

  protected answer(allow: boolean): Promise<void> {
    const { client, loginUuid } = this;
    this.device.set(undefined);
    return this.run(async () => {
      if (allow) {
        await client.authenticateDevice(ThirdPartyLoginAuthenticateDeviceQueryContent.of({ loginUuid }));
      } else await client.declineDevice(ThirdPartyLoginDeclineDeviceQueryContent.of({ loginUuid }));
      this.app.close();
    });
  }

  /** The code counts for a short time only; whoever comes late needs a new one. */
  private async run(action: () => Promise<void>): Promise<void> {
    try {
      await action();
    } catch (error) {
      this.notifications.publishError(error, { key: 'otherDevice.failed' });
      this.app.close();
    }
  }
}
