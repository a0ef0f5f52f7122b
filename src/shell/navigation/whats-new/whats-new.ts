import { Injectable, inject } from '@angular/core';
import { EmbeddedInfo, environment } from '#foundation/contract/client';
import { SemVerHelper } from '#foundation/contract/formats';
import { getLogger } from '#foundation/contract/logging';
import { DesktopShellFlags } from '#foundation/platform/shell';
import { AccessCheckerService } from '#ui/frame/contract/access-checker';
import { LayoutManager } from '#ui/frame/contract/layout';
import { injectSetting, type StoredSettingInfo } from '#ui/frame/contract/settings-store';
import { TypeRegistryService } from '#ui/frame/contract/type-registry';
import { UiModeService } from '#ui/frame/contract/ui-mode';
import { type WhatsNewSettings, whatsNewApp } from '../apps';
import { features } from './features';

/** The newest version that the user has run anywhere. */
const lastVersionInfo: StoredSettingInfo<string> = {
  key: 'whats-new.last-version',
  storeLocation: 'Server',
  defaultValue: '',
};
/** What was there before the last update of this device. */
const previousVersionInfo: StoredSettingInfo<string> = {
  key: 'whats-new.prev-last-version',
  storeLocation: 'Local',
  defaultValue: '',
};

const log = getLogger('WhatsNewService');

/** Tells the user once what an update has brought, and again on demand. */
@Injectable()
export class WhatsNewService {
  private readonly layout = inject(LayoutManager);
  private readonly access = inject(AccessCheckerService);
  private readonly registry = inject(TypeRegistryService);
  private readonly uiMode = inject(UiModeService);
  private readonly lastVersion = injectSetting(lastVersionInfo);
  private readonly previousVersion = injectSetting(previousVersionInfo);

  async checkOpenApp(runningVersion = environment.version): Promise<void> {
    if (EmbeddedInfo.embedded) return;
    await this.layout.awaitFullyLoaded();
    await this.access.onReady.awaitValue(true);
    const last = await this.lastVersion.awaitTriggered();
    if (last && !SemVerHelper.isGreaterThan(runningVersion, last)) return;
    await this.previousVersion.set(last);
    await this.lastVersion.set(runningVersion);
    // On the first start, everything is new.
    const settings = last ? this.createSettings(last) : undefined;
    if (!settings?.newFeatures.length) return;
    log.i(`Telling what is new since ${last}`)();
    await this.layout.openApp('Center', 'whats-new', whatsNewApp, settings);
  }

  createSettings(sinceVersion = this.previousVersion.value): WhatsNewSettings {
    const offered = features.filter(({ when }) =>
      when({
        isEnabled: (flag) => this.access.isEnabled(flag),
        hasApp: (name) => !!this.registry.getAppType(name),
        linuxDesktop: DesktopShellFlags.desktopHostLinux,
        mayLeaveSimpleUi: this.uiMode.onUiMode.value === 'ToggleSimple',
        development: !environment.production,
      }),
    );
    const isNew = ({ since }: { since: string }) =>
      !sinceVersion || SemVerHelper.isGreaterThan(since, sinceVersion) === true;
    return {
      newFeatures: offered.filter(isNew).map(({ feature }) => feature),
      olderFeatures: offered.filter((info) => !isNew(info)).map(({ feature }) => feature),
    };
  }
}
