import type { IDataEvent, Remover } from '#foundation/contract/events';
import { getLogger } from '#foundation/contract/logging';
import { type HostSettings, hostSettings } from '#host/contract/host-settings';
import type { OsIntegrationService } from '#host/contract/os-integration';
import type { SettingsStoreService, StoredSettingInfo } from '#ui/frame/contract/settings-store';
import { osIntegrationSettings as settings } from '../contract/os-integration-settings';

const log = getLogger('HostSettings');

type Host = Pick<
  OsIntegrationService,
  | 'updateHostSettings'
  | 'registerAsTelephonyHandler'
  | 'deregisterAsTelephonyHandler'
  | 'registerAsCustomSchemeHandler'
  | 'deregisterAsCustomSchemeHandler'
>;

/** Has the host do what the user has chosen on this device, now and after each change. */
export function tellHostOfSettings(
  host: Host,
  store: Pick<SettingsStoreService, 'dataEvent'>,
  zoomFactor: IDataEvent<number>,
): Remover {
  const removers: Remover[] = [];
  const follow = <T>(info: StoredSettingInfo<T>, use: (value: T) => unknown) => {
    const setting = store.dataEvent(info);
    removers.push(
      setting.on((value) => use(value)),
      () => setting.destroy(),
    );
  };
  const attempt = (name: string, done: Promise<unknown>) => {
    done.catch((error) => log.reason(name, error)());
  };

  let told: HostSettings = {};
  const tell = (change: HostSettings) => {
    told = { ...told, ...change };
    host.updateHostSettings(told);
  };
  for (const name of Object.keys(hostSettings) as (keyof typeof hostSettings)[]) {
    follow(settings[name] as StoredSettingInfo<unknown>, (value) => tell({ [name]: value }));
  }
  removers.push(zoomFactor.on((percent) => tell({ zoomFactor: percent / 100 })));

  follow(settings.telHandler, (on) =>
    attempt('Telephone links', on ? host.registerAsTelephonyHandler() : host.deregisterAsTelephonyHandler()),
  );
  follow(settings.customSchemeHandler, (on) =>
    attempt('Own links', on ? host.registerAsCustomSchemeHandler() : host.deregisterAsCustomSchemeHandler()),
  );
  return () => {
    for (const remove of removers) remove();
  };
}
