import { effect, Injectable, Injector, inject } from '@angular/core';
import { CallControlSettingsService } from '#features/calls/contract/call-control-settings';
import { EqualityHelper } from '#foundation/contract/equality';
import { getLogger } from '#foundation/contract/logging';
import { PromiseHelper } from '#foundation/contract/promises';
import { NavigationService } from '#ui/frame/contract/navigation';
import { injectSetting, type StoredSettingInfo } from '#ui/frame/contract/settings-store';
import { TypeRegistryService } from '#ui/frame/contract/type-registry';
import { LayoutManagerImpl } from '../../layout/layout-manager';
import type { StoredApp } from '../views/custom-layout';
import { injectUsefulApps, type SideBarApp } from './side-bar-apps';

interface KeptApp extends StoredApp {
  readonly area: SideBarApp['area'];
  readonly folded?: boolean;
}

const sideBars = ['LeftBar', 'RightBar'] as const;

/** A damaged one never keeps the others from opening. */
const isWhole = (app: Partial<KeptApp> | null) =>
  !!app?.id && !!app.type && sideBars.includes(app.area as never);

/** Absent until somebody has used a main window here. */
const info: StoredSettingInfo<readonly KeptApp[] | null> = {
  key: 'open-at-login',
  storeLocation: 'Local',
  defaultValue: null,
  fromJson: (apps) => (apps as readonly KeptApp[] | null)?.filter(isWhole) ?? null,
};

/** Whoever has no telephone may never hear of any. */
const telephonesMsecs = 3000;

const log = getLogger('OpenAtLoginService');

/**
 * Remembers what the user keeps beside the center. It comes back where the rest of the window can't, as after an update.
 */
@Injectable()
export class OpenAtLoginService {
  private readonly layout = inject(LayoutManagerImpl);
  private readonly registry = inject(TypeRegistryService);
  private readonly usefulApps = injectUsefulApps();
  private readonly navigation = inject(NavigationService);
  private readonly telephones = inject(CallControlSettingsService).availableCallDeviceSettings;
  private readonly setting = injectSetting(info);
  private readonly injector = inject(Injector);

  async reopenApps(): Promise<void> {
    const kept = await this.setting.awaitTriggered();
    const wanted = kept?.length ? kept : await this.defaultApps();
    const found = wanted.flatMap((app) => {
      const type = this.registry.getAppType(app.type);
      return type ? [{ ...app, type }] : [];
    });
    // Whoever opens them learns of a failure.
    for (const { type } of found) type.load().catch(() => {});
    // One below the other, in this order.
    for (const { id, area, type, settings, folded } of found) {
      const app = await this.layout.openApp(area, id, type, settings);
      if (app && folded) this.layout.toggleMinimize(id);
    }
  }

  /** From now on, whatever the user opens, closes and folds counts. */
  follow(): void {
    effect(() => this.store(this.appsBesideCenter()), { injector: this.injector });
  }

  private async defaultApps(): Promise<readonly KeptApp[]> {
    if (!this.navigation.hasChatUser()) {
      await PromiseHelper.timeoutPromise(this.telephones.awaitDefined(), telephonesMsecs).catch(() => {});
    }
    // A low window has room for the one that comes last.
    return this.usefulApps()
      .toReversed()
      .filter(({ openAtFirst }) => openAtFirst)
      .map(({ appId, area, openAtFirst, type }) => ({
        id: appId,
        area,
        type: type.name,
        folded: openAtFirst === 'folded',
      }));
  }

  private appsBesideCenter(): readonly KeptApp[] {
    return sideBars.flatMap((area) =>
      this.layout
        .getAllAppRefs(area)
        .filter(({ associateOf, inlineApp }) => !associateOf && !inlineApp)
        .map((app) => ({
          id: app.appId,
          area,
          type: app.appType.name,
          settings: app.appSettings(),
          folded: this.layout.isFolded(app.appId),
        })),
    );
  }

  private store(apps: readonly KeptApp[]): void {
    if (EqualityHelper.equals(apps, this.setting.value)) return;
    this.setting.set(apps).catch((error) => log.reason('Remember the apps of the side bars', error)());
  }
}
