import { computed, DestroyRef, effect, Injectable, inject, signal, untracked } from '@angular/core';
import { getLogger } from '#foundation/contract/logging';
import { AppRef } from '#ui/frame/contract/layout';
import { NotificationService } from '#ui/frame/contract/notifications';
import { injectSetting, type StoredSettingInfo } from '#ui/frame/contract/settings-store';
import { dataEventToSignal } from '#ui/frame/contract/signals';
import type { CallCenterDashboardSettings } from '../contract/apps';
import { CcConfigService } from '../contract/configs';
import { type ItemView, type ViewedItem, type ViewedType, viewOf } from '../model/user-config';
import {
  CallCenterStatisticsService,
  type DashboardStats,
  type RunningStatistics,
} from '../statistics/statistics-service';

const lastShown: StoredSettingInfo<number> = {
  key: 'app.callcenter.lastShown',
  storeLocation: 'Local',
  defaultValue: 0,
};

const log = getLogger('CallCenterDashboard');

/** Which dashboard one app shows, with its figures and the user's view of it. */
@Injectable()
export class DashboardState {
  private readonly app = inject(AppRef) as AppRef<CallCenterDashboardSettings>;
  private readonly store = inject(CcConfigService);
  private readonly notifications = inject(NotificationService);
  private readonly lastShown = injectSetting(lastShown);
  private readonly remembered = dataEventToSignal(this.lastShown);
  private readonly views = dataEventToSignal(this.store.configsUser);

  /** Nothing until the server has answered. */
  readonly configs = dataEventToSignal(this.store.configs);
  readonly selectedConfig = computed(() => {
    const configs = this.configs();
    const { selectedConfigId: wanted } = this.app.appSettings();
    if (wanted) return configs?.find(({ id }) => id === wanted);
    return configs?.find(({ id }) => id === this.remembered()) ?? configs?.[0];
  });
  private readonly latest = signal<{ readonly configId: number; readonly stats: DashboardStats } | undefined>(
    undefined,
  );
  /** Nothing until there are figures. While a dashboard that was changed gets new ones, its boxes stay. */
  readonly stats = computed(() => {
    const latest = this.latest();
    return latest?.configId === this.selectedConfig()?.id ? latest?.stats : undefined;
  });

  constructor() {
    inject(DestroyRef).onDestroy(this.store.register());
    const statistics = inject(CallCenterStatisticsService);
    effect((onCleanup) => {
      const config = this.selectedConfig();
      const running = config && untracked(() => this.follow(config.id, statistics.subscribe(config)));
      onCleanup(() => running?.end());
    });
  }

  /** Without an id, the first one. */
  selectConfig({ id = 0 }: { readonly id?: number }): void {
    this.app.appSettings.set(id ? { selectedConfigId: id } : {});
    this.lastShown.set(id).catch((error) => log.reason('Remember the dashboard', error)());
  }

  viewOf<Type extends ViewedType>(type: Type, itemId: number): ItemView<Type> {
    const config = this.selectedConfig();
    const views = this.views()?.find(({ id }) => id === config?.id);
    return viewOf(views, type, itemId) as ItemView<Type>;
  }

  updateUserConfig<Type extends ViewedType>(item: ViewedItem<Type>, change: Partial<ItemView<Type>>): void {
    const config = this.selectedConfig();
    if (!config) return;
    this.store
      .saveConfigUser(config, item, change)
      .catch((error) => this.notifications.publishError(error, { key: 'generic.save.fail' }));
  }

  private follow(configId: number, running: RunningStatistics): { end(): void } {
    const stop = running.stats.on((stats) => this.latest.set({ configId, stats }));
    return {
      end: () => {
        stop();
        running.end();
      },
    };
  }
}
