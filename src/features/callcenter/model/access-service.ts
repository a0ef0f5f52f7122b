import { DataEventDispatcher, type Remover } from '#foundation/contract/events';
import type { RightsService } from '#ui/frame/contract/rights';
import { type CcConfigService, CcHelperService } from '../contract/configs';

/** Whoever can't put dashboards together needs one that others have shared. */
export class CcHelperServiceImpl extends CcHelperService {
  readonly callCenterDashboardAccessAllowed = new DataEventDispatcher(false);
  private readonly removers: readonly Remover[];
  private registration?: Remover;

  constructor(
    private readonly rights: RightsService,
    private readonly store: CcConfigService,
  ) {
    super();
    const update = () => this.update();
    this.removers = [rights.onRights.on(update), store.configs.on(update)];
  }

  destroy(): void {
    for (const remove of [...this.removers, this.registration]) remove?.();
  }

  private update(): void {
    const mayUse = this.rights.hasRight('AccessVoipQueues');
    const mayMake = this.rights.hasRight('AdminOwnCallCenterConfig');
    if (mayUse && !mayMake) this.registration ??= this.store.register();
    this.callCenterDashboardAccessAllowed.triggerIfChanged(
      mayUse && (mayMake || !!this.store.configs.value?.length),
    );
  }
}
