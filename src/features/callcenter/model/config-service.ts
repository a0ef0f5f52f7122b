import type { Subscription } from 'rxjs';
import type { CallCenterConfigClientService } from '#api/clients/entities';
import { askAgain } from '#api/contract/api-client';
import { DaoQueryRequest, DaoUpdateRequest } from '#api/contract/entities';
import { CallCenterConfig, CallCenterConfigRequest } from '#api/messages/call-statistics';
import { DataEventDispatcher, type Remover } from '#foundation/contract/events';
import { getLogger } from '#foundation/contract/logging';
import type { SettingsStoreService, StoredSettingInfo } from '#ui/frame/contract/settings-store';
import { CcConfigService } from '../contract/configs';
import { type CcDashboardConfig, configFromServer, configToServer } from './dashboard-config';
import { asList } from './read-json';
import {
  type CallCenterUserConfig,
  type ItemView,
  userConfigFromJson,
  type ViewedItem,
  type ViewedType,
  viewOf,
  withoutStrangers,
  withView,
} from './user-config';

const views: StoredSettingInfo<readonly CallCenterUserConfig[]> = {
  key: 'app.callcenter.views',
  storeLocation: 'Server',
  defaultValue: [],
  fromJson: (json) => asList(json).map(userConfigFromJson),
};

const log = getLogger('CcConfigService');

export class CcConfigServiceImpl extends CcConfigService {
  readonly configs = new DataEventDispatcher<readonly CcDashboardConfig[]>();
  readonly configsUser;
  private registrations = 0;
  private running?: Subscription;

  constructor(
    private readonly client: CallCenterConfigClientService,
    store: SettingsStoreService,
  ) {
    super();
    this.configsUser = store.dataEvent(views);
  }

  register(): Remover {
    this.registrations++;
    this.running ??= this.client.api
      .permanentSubscription(() =>
        this.client.observeQuery(
          DaoQueryRequest.of({ request: CallCenterConfigRequest.of({}), maxResults: 500, orderFields: [] }),
        ),
      )
      .pipe(askAgain((error) => log.reason('The dashboards cannot be read', error)()))
      .subscribe(({ full }) => this.publish(full ?? []));
    let ended = false;
    return () => {
      if (ended) return;
      ended = true;
      if (--this.registrations) return;
      this.running?.unsubscribe();
      this.running = undefined;
    };
  }

  async saveConfig(config: CcDashboardConfig): Promise<number> {
    const { success, ids, globalErrors } = await this.client.update(
      DaoUpdateRequest.of({
        ...(config.id
          ? { requestType: 'Update', ids: [config.id] }
          : { requestType: 'Create', createEntityName: 'CallCenterConfig' }),
        updateData: configToServer(config),
        updateFields: ['name', 'groupsIds', 'json'],
        request: CallCenterConfigRequest.of({}),
      }),
    );
    if (!success) throw new Error(globalErrors?.errors?.[0]?.message ?? 'The dashboard was refused');
    return Number(ids?.[0] ?? config.id);
  }

  async deleteConfig(id: number): Promise<void> {
    const request = CallCenterConfigRequest.of({});
    const deletion = DaoUpdateRequest.of({ requestType: 'Delete', ids: [id], request });
    const { success, globalErrors } = await this.client.update(deletion);
    if (!success) throw new Error(globalErrors?.errors?.[0]?.message ?? 'The dashboard was not deleted');
  }

  /** Starts from what is stored, so that two quick changes don't undo each other. */
  async saveConfigUser<Type extends ViewedType>(
    config: CcDashboardConfig,
    item: ViewedItem<Type>,
    change: Partial<ItemView<Type>>,
  ): Promise<void> {
    await this.configsUser.update((stored) => {
      const present = stored.find(({ id }) => id === config.id) ?? userConfigFromJson({ id: config.id });
      const changed = { ...viewOf(present, item.type, item.id), ...change } as ItemView;
      const view = withView(withoutStrangers(present, config.items), item.type, changed);
      return [...stored.filter(({ id }) => id !== config.id), view];
    });
  }

  destroy(): void {
    this.running?.unsubscribe();
    this.configsUser.destroy();
  }

  private publish(found: readonly unknown[]): void {
    const known = new Map(this.configs.value?.map((config) => [config.id, config]));
    const configs = found.flatMap((entity) => {
      if (!(entity instanceof CallCenterConfig)) return [];
      return this.unchanged(configFromServer(entity), known);
    });
    this.configs.trigger(configs.sort((a, b) => a.name.localeCompare(b.name)));
  }

  /** The same object as before, unless something is different: a dashboard starts anew with a new one. */
  private unchanged(
    config: CcDashboardConfig,
    known: ReadonlyMap<number, CcDashboardConfig>,
  ): CcDashboardConfig {
    const before = known.get(config.id);
    return before && JSON.stringify(before) === JSON.stringify(config) ? before : config;
  }
}
