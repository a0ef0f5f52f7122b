import { Component, inject } from '@angular/core';
import { CcHelperService } from '#features/callcenter/contract/configs';
import { NavigationService } from '#ui/frame/contract/navigation';
import { dataEventToSignal } from '#ui/frame/contract/signals';
import { quickBarSettings } from '../contract/quick-bar-settings';
import { bindStored } from '../shared/binding';
import { SettingSwitchComponent } from '../shared/setting-controls.component';

/** Which ready-made arrangements there are, and whether they are always in sight. */
@Component({
  selector: 'layout-settings',
  imports: [SettingSwitchComponent],
  template: `
    <setting-switch label="app.quickBar" hint="app.quickBar.hint" [binding]="shown" />
    @if (hasChatUser()) {
      <setting-switch label="sidebar.chat" hint="sidebar.chat.hint" [binding]="chat" />
      <setting-switch label="sidebar.chat.rooms" [binding]="rooms" [disabled]="!chat.value()" />
    }
    @if (hasDashboards()) {
      <setting-switch
        label="app.callCenterDashboard"
        hint="app.quickBar.dashboard.hint"
        [binding]="dashboard"
        [disabled]="!shown.value()"
      />
    }
  `,
})
export class LayoutSettingsComponent {
  protected readonly shown = bindStored(quickBarSettings.shown);
  protected readonly chat = bindStored(quickBarSettings.sidebarChat);
  protected readonly rooms = bindStored(quickBarSettings.sidebarChatRooms);
  protected readonly dashboard = bindStored(quickBarSettings.sidebarDashboard);
  protected readonly hasChatUser = inject(NavigationService).hasChatUser;
  protected readonly hasDashboards = dataEventToSignal(
    inject(CcHelperService).callCenterDashboardAccessAllowed,
  );
}
