import type { IDataEvent, Remover } from '#foundation/contract/events';
import type { CcDashboardConfig } from '../model/dashboard-config';
import type { CallCenterUserConfig, ItemView, ViewedItem, ViewedType } from '../model/user-config';

/** The dashboards that the user may see, and how the user looks at them. */
export abstract class CcConfigService {
  /** Without a value until somebody has registered and the server has answered. */
  abstract readonly configs: IDataEvent<readonly CcDashboardConfig[]>;
  abstract readonly configsUser: IDataEvent<readonly CallCenterUserConfig[]>;
  /** Keeps `configs` up to date until the registration is ended. */
  abstract register(): Remover;

  /** Answers the id under which the server keeps it; a dashboard without one is new. */
  abstract saveConfig(config: CcDashboardConfig): Promise<number>;
  abstract deleteConfig(id: number): Promise<void>;
  abstract saveConfigUser<Type extends ViewedType>(
    config: CcDashboardConfig,
    item: ViewedItem<Type>,
    change: Partial<ItemView<Type>>,
  ): Promise<void>;
}

/** Whether the user has anything to do with the dashboard at all. */
export abstract class CcHelperService {
  abstract readonly callCenterDashboardAccessAllowed: IDataEvent<boolean>;
}
