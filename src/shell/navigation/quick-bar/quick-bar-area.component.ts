import { Component, computed, inject, type Signal } from '@angular/core';
import { callCenterDashboardApp } from '#features/callcenter/contract/apps';
import { CcHelperService } from '#features/callcenter/contract/configs';
import { countUnreadMessages } from '#features/people/contract/recents';
import { quickBarSetting } from '#features/settings/contract/quick-bar-settings';
import { countMissedAndUnread } from '#features/timeline/contract/missed';
import { EmbeddedInfo } from '#foundation/contract/client';
import { TranslateService } from '#foundation/contract/texts';
import { LayoutManager } from '#ui/frame/contract/layout';
import { type NavigationEntry, NavigationService } from '#ui/frame/contract/navigation';
import { dataEventToSignal } from '#ui/frame/contract/signals';
import { PopupAnchorDirective } from '#ui/frame/shared/popup-anchor';
import { CountPipe } from '#ui/widgets/count';
import { KeyListDirective, KeyListItemDirective } from '#ui/widgets/key-list';
import { TooltipDirective } from '#ui/widgets/tooltip';
import { TranslatePipe } from '#ui/widgets/translate';
import { sideBarsApp } from '../../areas/apps';
import { logoutApp } from '../apps';
import { menuShortcuts } from '../menu/shortcuts';
import { CustomLayoutService } from '../views/custom-layouts';

interface QuickbarInfo {
  /** The key of a text, or the name that the user has given. */
  readonly label: string;
  readonly iconCssClass: string;
  readonly isOpen: boolean;
  /** Waits there; whoever looks at it already needs no reminder. */
  readonly notificationCount?: number;
  readonly click: () => unknown;
}

const dashboardId = 'app.callCenterDashboard';

/** One click for each kind of work, at the edge of the window. */
@Component({
  selector: 'quick-bar-area',
  imports: [
    CountPipe,
    KeyListDirective,
    KeyListItemDirective,
    PopupAnchorDirective,
    TooltipDirective,
    TranslatePipe,
  ],
  host: { role: 'navigation', '[attr.aria-label]': 'name' },
  templateUrl: './quick-bar-area.component.html',
  styleUrl: './quick-bar-area.component.css',
})
export class QuickBarAreaComponent {
  protected readonly name = inject(TranslateService).getTranslation('app.quickBar');
  private readonly layout = inject(LayoutManager);
  private readonly layouts = inject(CustomLayoutService);
  private readonly navigation = inject(NavigationService);
  private readonly wantsDashboard = quickBarSetting('sidebarDashboard');
  private readonly dashboards = dataEventToSignal(inject(CcHelperService).callCenterDashboardAccessAllowed);
  private readonly counts: Readonly<Record<string, Signal<number>>> = {
    'sidebar.phone': countMissedAndUnread(),
    'sidebar.chat': countUnreadMessages(),
  };

  protected readonly upper = computed((): readonly QuickbarInfo[] => [
    ...this.layouts.offeredPresets().map((preset) => ({
      label: preset.label,
      iconCssClass: preset.iconCssClass,
      isOpen: this.layouts.isPresetOpen(preset),
      notificationCount: this.counts[preset.label]?.(),
      click: () => this.layouts.openPreset(preset),
    })),
    ...(this.wantsDashboard() && this.dashboards() ? [this.dashboard()] : []),
    ...this.layouts
      .layouts()
      .filter(({ hidden }) => !hidden)
      .map((layout) => ({
        label: layout.label,
        iconCssClass: layout.icon,
        isOpen: this.layouts.current() === layout,
        click: () => this.layouts.open(layout),
      })),
  ]);
  protected readonly sideBars = { info: () => ({ type: sideBarsApp, subId: 'side-bars' }) };
  protected readonly shortcuts = menuShortcuts();

  protected open(entry: NavigationEntry): void {
    void this.navigation.openEntry(entry);
  }

  /** The page around this one has logged in, too. */
  protected readonly showLogout = !EmbeddedInfo.embedded;

  protected logOut(): void {
    void this.layout.openPopup(undefined, 'popup.logout', logoutApp);
  }

  private dashboard(): QuickbarInfo {
    return {
      label: dashboardId,
      iconCssClass: 'icon-gauge',
      isOpen: this.layout.centerAppRef()?.appId === dashboardId,
      click: () => this.layout.openApp('Center', dashboardId, callCenterDashboardApp),
    };
  }
}
