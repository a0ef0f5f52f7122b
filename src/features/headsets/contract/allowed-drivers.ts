import type { DriverName } from '#host/contract/headsets';
import type { StoredSettingInfo } from '#ui/frame/contract/settings-store';

/** The drivers that the user lets reach their devices. */
export const allowedHeadsetDrivers: StoredSettingInfo<readonly DriverName[]> = {
  key: 'allowedHeadsetDrivers',
  storeLocation: 'Local',
  defaultValue: [],
};

/** The makers of whom a headset was plugged in here; from then on, only the user decides about their drivers. */
export const metHeadsetMakers: StoredSettingInfo<readonly DriverName[]> = {
  key: 'metHeadsetMakers',
  storeLocation: 'Local',
  defaultValue: [],
};
