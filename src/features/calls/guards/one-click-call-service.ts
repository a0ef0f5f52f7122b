import { DataEventDispatcher, type IDataEvent, type Remover } from '#foundation/contract/events';
import type { RightsService } from '#ui/frame/contract/rights';
import type { SettingsStoreService, StoredSettingInfo } from '#ui/frame/contract/settings-store';

const oneClickCall: StoredSettingInfo<boolean | undefined> = {
  key: 'one-click-call',
  storeLocation: 'Local',
  defaultValue: undefined,
};
const oneClickCallWaitMs: StoredSettingInfo<number> = {
  key: 'one-click-call-wait-ms',
  storeLocation: 'Local',
  defaultValue: 2000,
};

/** Whether a number is dialled as soon as it is there, and how long the user can still prevent it. */
export class OneClickCallService {
  readonly oneClickCallSetting;
  readonly oneClickCallWaitMs;
  private readonly effective = new DataEventDispatcher(false);
  readonly oneClickCall = this.effective.expose();
  private readonly removers: Remover[];

  constructor(
    store: SettingsStoreService,
    private readonly configsCustom: IDataEvent<readonly unknown[]>,
    private readonly rights: RightsService,
  ) {
    this.oneClickCallSetting = store.dataEvent(oneClickCall);
    this.oneClickCallWaitMs = store.dataEvent(oneClickCallWaitMs);
    this.removers = [this.oneClickCallSetting, configsCustom, rights.onRights].map((event) =>
      (event as IDataEvent<unknown>).on(() => this.updateOneClick()),
    );
  }

  destroy(): void {
    for (const remove of this.removers) remove();
    this.oneClickCallSetting.destroy();
    this.oneClickCallWaitMs.destroy();
  }

  /** Without a choice, it is for those who can't choose anything else about their phone either. */
  private updateOneClick(): void {
    const { value } = this.oneClickCallSetting;
    const simple = !this.rights.hasRight('EditOwnVoipProfiles') && !this.configsCustom.value?.length;
    this.effective.trigger(value ?? simple);
  }
}
