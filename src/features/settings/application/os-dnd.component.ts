import { Component, inject } from '@angular/core';
import { NotificationSettingsService } from '#features/notifications/contract/notification-settings';
import { PlatformInfo } from '#foundation/contract/client';
import { osIntegrationSettings as settings } from '../contract/os-integration-settings';
import { bindSetting, bindStored } from '../shared/binding';
import { SettingSwitchComponent } from '../shared/setting-controls.component';

/** What follows from the operating system's own wish for quiet. */
@Component({
  selector: 'os-dnd-settings',
  imports: [SettingSwitchComponent],
  template: `
    @for (trigger of triggers; track trigger.name) {
      <setting-switch [label]="'settings.' + trigger.name" [binding]="trigger.binding" />
    }
    <setting-switch label="settings.duringOsDnd" hint="settings.duringOsDnd.hint" [binding]="show" />
    <setting-switch label="settings.duringOsDnd.audible" [binding]="audible" [disabled]="!show.value()" />
  `,
})
export class OsDndComponent {
  private readonly notifications = inject(NotificationSettingsService);
  /** Only Windows tells the reasons apart, and Linux tells none. */
  protected readonly triggers = (
    PlatformInfo.isWindows()
      ? (['dndOnBusy', 'dndOnNotPresent', 'dndOnPresentationMode', 'dndOnQuietHours'] as const)
      : PlatformInfo.isMac()
        ? (['dndOnQuietHours'] as const)
        : []
  ).map((name) => ({ name, binding: bindStored(settings[name]) }));
  protected readonly show = bindSetting(this.notifications.notificationsDuringOsDnd);
  protected readonly audible = bindSetting(this.notifications.notificationsDuringOsDndAudible);
}
