import { Component, inject } from '@angular/core';
import { getLogger } from '../../../foundation/contract/logging';
import { WindowManagementService } from '../../../host/contract/windows';
import { TranslatePipe } from '../../widgets/translate';
import { osIntegrationSettings } from '../contract/os-integration-settings';
import { bindPart, bindStored } from '../shared/binding';
import { SettingComponent } from '../shared/setting.component';
import { SettingSwitchComponent } from '../shared/setting-controls.component';

const log = getLogger('PresenceWindowSettings');

/** The contact list as a window of its own, beside whatever else the user works with. */
@Component({
  selector: 'presence-window-settings',
  imports: [SettingComponent, SettingSwitchComponent, TranslatePipe],
  template: `
    <ui-setting label="window.presence.long" hint="settings.presenceWindow.hint">
      <button class="btn" type="button" (click)="show()">{{ 'generic.show-window' | translate }}</button>
    </ui-setting>
    <setting-switch label="settings.window.openAtStart" [binding]="openAtStart" />
    <setting-switch label="settings.window.alwaysOnTop" [binding]="alwaysOnTop" />
  `,
})
export class PresenceWindowComponent {
  private readonly windows = inject(WindowManagementService);
  private readonly settings = bindStored(osIntegrationSettings.presenceWindowSettings);
  protected readonly openAtStart = bindPart(this.settings, 'openAtStart');
  protected readonly alwaysOnTop = bindPart(this.settings, 'alwaysOnTop');

  protected show(): void {
    log.reason('Show the presence window', this.windows.showPresenceWindow())();
  }
}
