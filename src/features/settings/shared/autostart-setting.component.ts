import { Component, DestroyRef, inject, signal } from '@angular/core';
import { getLogger } from '#foundation/contract/logging';
import { PromiseHelper } from '#foundation/contract/promises';
import { OsIntegrationService } from '#host/contract/os-integration';
import type { NotificationText } from '#ui/frame/contract/notification';
import { dataEventToSignal } from '#ui/frame/contract/signals';
import { bindRequest } from './binding';
import { SettingSwitchComponent } from './setting-controls.component';

const log = getLogger('AutostartSetting');

/** What the system does, which people also change in its own settings, and which it may refuse. */
@Component({
  selector: 'autostart-setting',
  imports: [SettingSwitchComponent],
  host: { class: 'settings' },
  template: '<setting-switch label="settings.autostart" [binding]="autostart" />',
})
export class AutostartSettingComponent {
  private readonly host = inject(OsIntegrationService);
  private readonly problem = signal<NotificationText | undefined>(undefined);
  protected readonly autostart = {
    ...bindRequest(dataEventToSignal(this.host.autostart), async (on: boolean) => {
      this.problem.set(undefined);
      await this.host.autostart.set(on);
      // What is refused at once has to be drawn before it can be taken back.
      await PromiseHelper.delay(0);
    }),
    problem: this.problem,
  };

  constructor() {
    inject(DestroyRef).onDestroy(this.host.autostartFailure.on((key) => this.problem.set({ key })));
    log.reason('Ask the system about the autostart', this.host.refresh())();
  }
}
