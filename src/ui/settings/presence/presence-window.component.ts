import { Component, computed, inject } from '@angular/core';
import { getLogger } from '../../../foundation/contract/logging';
import { WindowManagementService } from '../../../host/contract/windows';
import { RightsService } from '../../shell/contract/rights';
import { dataEventToSignal } from '../../shell/contract/signals';
import { TranslatePipe } from '../../widgets/translate';
import { osIntegrationSettings } from '../contract/os-integration-settings';
import { bindPart, bindStored } from '../shared/binding';
import { SettingComponent } from '../shared/setting.component';
import { SettingSwitchComponent } from '../shared/setting-controls.component';

const log = getLogger('WindowSettings');

/** What can have a window of its own, beside whatever else the user works with. */
@Component({
  selector: 'presence-window-settings',
  imports: [SettingComponent, SettingSwitchComponent, TranslatePipe],
  template: `
    @for (window of offered(); track window.label) {
      <ui-setting [label]="window.label" [hint]="window.hint" storage="Local">
        <button class="btn" type="button" (click)="show(window.show)">{{ 'generic.show-window' | translate }}</button>
      </ui-setting>
      <setting-switch label="settings.window.openAtStart" storage="Local" [binding]="window.openAtStart" />
      <setting-switch label="settings.window.alwaysOnTop" storage="Local" [binding]="window.alwaysOnTop" />
    }
  `,
})
export class PresenceWindowComponent {
  private readonly windows = inject(WindowManagementService);
  private readonly rights = dataEventToSignal(inject(RightsService).onRights);

  private readonly presence = {
    label: 'window.presence.long',
    hint: 'settings.presenceWindow.hint',
    ...bindWindow('presenceWindowSettings'),
    show: () => this.windows.showPresenceWindow(),
  };
  private readonly dashboard = {
    label: 'window.ccDashboard',
    hint: 'settings.dashboardWindow.hint',
    ...bindWindow('ccDashboardWindowSettings'),
    show: () => this.windows.showCcDashboardWindow(),
  };
  protected readonly offered = computed(() =>
    this.rights()?.has('AccessVoipQueues') ? [this.presence, this.dashboard] : [this.presence],
  );

  protected show(open: () => Promise<void>): void {
    log.reason('Show a window', open())();
  }
}

function bindWindow(name: 'presenceWindowSettings' | 'ccDashboardWindowSettings') {
  const settings = bindStored(osIntegrationSettings[name]);
  return { openAtStart: bindPart(settings, 'openAtStart'), alwaysOnTop: bindPart(settings, 'alwaysOnTop') };
}
