import { Component, computed, inject, input } from '@angular/core';
import { getLogger } from '#foundation/contract/logging';
import { WindowManagementService } from '#host/contract/windows';
import { TranslatePipe } from '#ui/widgets/translate';
import { osIntegrationSettings } from '../contract/os-integration-settings';
import { bindPart, bindStored } from '../shared/binding';
import { SettingComponent } from '../shared/setting.component';
import { SettingSwitchComponent } from '../shared/setting-controls.component';

const log = getLogger('OwnWindow');

/** What can stand beside other programs, in a window of its own. */
@Component({
  selector: 'own-window-settings',
  imports: [SettingComponent, SettingSwitchComponent, TranslatePipe],
  host: { class: 'settings' },
  template: `
    @let one = window();
    <ui-setting [label]="one.label" [hint]="one.hint" storage="Local">
      <button class="btn" type="button" (click)="show()">{{ 'generic.show-window' | translate }}</button>
    </ui-setting>
    <setting-switch label="settings.window.openAtStart" storage="Local" [binding]="one.openAtStart" />
    <setting-switch label="settings.window.alwaysOnTop" storage="Local" [binding]="one.alwaysOnTop" />
  `,
})
export class OwnWindowComponent {
  readonly name = input.required<'presence' | 'dashboard'>();

  private readonly windows = inject(WindowManagementService);
  private readonly known = {
    presence: {
      label: 'window.presence.long',
      hint: 'settings.presenceWindow.hint',
      ...bindWindow('presenceWindowSettings'),
      show: () => this.windows.showPresenceWindow(),
    },
    dashboard: {
      label: 'window.ccDashboard',
      hint: 'settings.dashboardWindow.hint',
      ...bindWindow('ccDashboardWindowSettings'),
      show: () => this.windows.showCcDashboardWindow(),
    },
  };
  protected readonly window = computed(() => this.known[this.name()]);

  protected show(): void {
    log.reason('Show a window', this.window().show())();
  }
}

function bindWindow(name: 'presenceWindowSettings' | 'ccDashboardWindowSettings') {
  const settings = bindStored(osIntegrationSettings[name]);
  return { openAtStart: bindPart(settings, 'openAtStart'), alwaysOnTop: bindPart(settings, 'alwaysOnTop') };
}
