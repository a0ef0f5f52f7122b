import { untracked } from '@angular/core';
import type { WindowManagementService } from '#host/contract/windows';
import type { AppRef, LayoutManager } from '#ui/frame/contract/layout';
import type { AppFromUrlOpenerService } from '#ui/frame/contract/url-apps';
import { unifiedSettingsApp } from '../contract/apps';
import { type UnifiedSettingsSection, UnifiedSettingsService } from '../contract/settings-app';

/** For main windows, which show the settings themselves; the host and links ask for them by an address. */
export class MainWindowSettings extends UnifiedSettingsService {
  constructor(
    private readonly layout: LayoutManager,
    links: AppFromUrlOpenerService,
  ) {
    super();
    links.registerCustomAppCreator(unifiedSettingsApp.name, async (query) => {
      const section = (query.get('section') as UnifiedSettingsSection | null) ?? undefined;
      await this.show(section, query.get('profile') === 'true');
      return ['section', 'profile'];
    });
  }

  open(section?: UnifiedSettingsSection, backTarget?: AppRef): Promise<void> {
    return this.show(section, false, backTarget);
  }

  openProfileOnly(section?: UnifiedSettingsSection, backTarget?: AppRef): Promise<void> {
    return this.show(section, true, backTarget);
  }

  private async show(
    section?: UnifiedSettingsSection,
    profileOnly = false,
    backTarget?: AppRef,
  ): Promise<void> {
    const open = untracked(() => this.layout.getAppRefsByType(unifiedSettingsApp)[0]);
    const app = open ?? (await this.layout.openApp('Center', 'app.unifiedSettings', unifiedSettingsApp));
    if (!app) return;
    app.focus();
    if (backTarget) app.backToTarget.set(backTarget);
    app.onAfterInitialized(() => {
      app.instance.showProfileOnly(profileOnly);
      if (section) app.instance.scrollTo(section);
    });
  }
}

export class SettingsInOtherWindow extends UnifiedSettingsService {
  constructor(private readonly windows: Pick<WindowManagementService, 'openUnifiedSettings'>) {
    super();
  }

  open(section?: UnifiedSettingsSection): Promise<void> {
    return this.windows.openUnifiedSettings(section, false);
  }

  openProfileOnly(section?: UnifiedSettingsSection): Promise<void> {
    return this.windows.openUnifiedSettings(section, true);
  }
}
