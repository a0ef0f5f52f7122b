import type { DriverName } from '../../../host/contract/headsets';
import type { StoredSettingInfo } from '../../settings/contract/settings-store';

/** The drivers that the user lets reach their devices. */
export const allowedHeadsetDrivers: StoredSettingInfo<readonly DriverName[]> = {
  key: 'allowedHeadsetDrivers',
  storeLocation: 'Local',
  defaultValue: [],
};
