import type { Subscription } from 'rxjs';
import type { CallCenterConfigClientService } from '#api/clients/entities';
import { askAgain } from '#api/contract/api-client';
import { ApiClientError } from '#api/contract/api-client-error';
import { DaoQueryRequest, DaoUpdateRequest, type DaoUpdateResponse } from '#api/contract/entities';
import { CallCenterConfig, CallCenterConfigRequest } from '#api/messages/call-statistics';
import { EqualityHelper } from '#foundation/contract/equality';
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

const savedFields = ['name', 'groupsIds', 'json'] as const;

const log = getLogger('CcConfigService');

export class CcConfigServiceImpl extends CcConfigService {
  readonly configs = new DataEventDispatcher<readonly CcDashboardConfig[]>();
  readonly configsUser;
  private registrations = 0;
  private running?: Subscription;
  /** A new one whose answer was lost: it may stand among the others by now, beside those that were there before. */
  private lost?: { readonly name: string; readonly before: readonly number[] };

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

  /** Sends only what differs, so that everything else stays as others have made it meanwhile. */
  async saveConfig(wanted: CcDashboardConfig): Promise<number> {
    const config = { ...wanted, id: wanted.id || this.findLost() };
    const ids = this.configs.value?.map(({ id }) => id) ?? [];
    const before = this.configs.value?.find(({ id }) => id === config.id);
    const [data, known] = [configToServer(config), before && configToServer(before)];
    const answer = await this.update({
      ...(config.id
        ? { requestType: 'Update', ids: [config.id] }
        : { requestType: 'Create', createEntityName: 'CallCenterConfig' }),
      updateData: data,
      updateFields: savedFields.filter((field) => !EqualityHelper.equals(data[field], known?.[field])),
    }).catch((error) => {
      const isLost = !config.id && error instanceof ApiClientError && error.isConnectionFailure;
      this.lost = isLost ? { name: config.name, before: ids } : undefined;
      throw error;
    });
    this.lost = undefined;
    const id = Number(answer.ids?.[0] ?? config.id);
    this.replace(id, configFromServer(CallCenterConfig.of({ ...data, id })));
    return id;
  }

  async deleteConfig(id: number): Promise<void> {
    await this.update({ requestType: 'Delete', ids: [id] });
    this.replace(id);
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

  /** Whoever tries again means the one that is there already. */
  private findLost(): number {
    const { lost } = this;
    const isLost = ({ id, name }: CcDashboardConfig) => name === lost?.name && !lost.before.includes(id);
    return this.configs.value?.find(isLost)?.id ?? 0;
  }

  private async update(fields: Partial<DaoUpdateRequest>): Promise<DaoUpdateResponse> {
    const request = CallCenterConfigRequest.of({});
    const answer = await this.client.update(DaoUpdateRequest.of({ ...fields, request }));
    if (!answer.success) throw answer;
    return answer;
  }

  /** What was saved is known at once; the server's own news of it may take a moment. */
  private replace(id: number, ...configs: readonly CcDashboardConfig[]): void {
    const others = this.configs.value?.filter((config) => config.id !== id);
    if (others) this.show([...others, ...configs]);
  }

  private publish(found: readonly unknown[]): void {
    this.show(
      found.flatMap((entity) => (entity instanceof CallCenterConfig ? configFromServer(entity) : [])),
    );
  }

  private show(configs: readonly CcDashboardConfig[]): void {
    const known = new Map(this.configs.value?.map((config) => [config.id, config]));
    const kept = configs.map((config) => this.unchanged(config, known));
    this.configs.trigger(kept.sort((a, b) => a.name.localeCompare(b.name)));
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
