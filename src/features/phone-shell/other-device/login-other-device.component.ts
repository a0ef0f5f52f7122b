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
import { injectRequest } from '#ui/frame/shared/request';
import { TranslatePipe } from '#ui/widgets/translate';
import type { LoginOtherDeviceSettings } from './login-other-device-app';

const failed = 'otherDevice.failed';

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
      <button class="btn" type="button" [disabled]="!device() || request.running()" (click)="answer(false)">
        {{ 'otherDevice.decline' | translate }}
      </button>
      <button class="btn btn-solid push" type="button" [disabled]="!device() || request.running()" (click)="answer(true)">
        {{ 'otherDevice.allow' | translate }}
      </button>
    </div>
  `,
  styles: ':host { padding: var(--space-3); }',
})
export class LoginOtherDeviceComponent {
  private readonly app: AppRef<LoginOtherDeviceSettings> = inject(AppRef);
  private readonly client = new ThirdPartyLoginClientService(inject(ApiClientService));
  protected readonly request = injectRequest();
  private readonly loginUuid = this.app.appSettings().loginUuid;

  protected readonly device = signal<ThirdPartyLoginGetDeviceInfoResponseContent | undefined>(undefined);
  protected readonly since = computed(() => DateHelper.formatTime(new Date(this.device()?.timestamp ?? 0)));

  constructor() {
    this.app.setTitle('otherDevice.title', undefined, 'icon-lock');
    this.app.setLayoutingPreferences({ sizes: [{ width: 340 }] });
    void this.find();
  }

  protected async answer(allow: boolean): Promise<void> {
    const { client, loginUuid } = this;
    const answer = () =>
      allow
        ? client.authenticateDevice(ThirdPartyLoginAuthenticateDeviceQueryContent.of({ loginUuid }))
        : client.declineDevice(ThirdPartyLoginDeclineDeviceQueryContent.of({ loginUuid }));
    await this.request.run(answer, failed);
    this.app.close();
  }

  private async find(): Promise<void> {
    const content = ThirdPartyLoginGetDeviceInfoQueryContent.of({ loginUuid: this.loginUuid });
    const found = await this.request.run(
      async () => this.device.set(await this.client.getDeviceInfo(content)),
      failed,
    );
    // The code counts for a short time only; whoever comes late needs a new one.
    if (!found) this.app.close();
  }
}
