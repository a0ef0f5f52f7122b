import type { StoredSettingInfo } from '#ui/frame/contract/settings-store';

/** Whether the popup of the own status is also the place for what people in a call center do all day. */
export const statusPopupCallCenterMode: StoredSettingInfo<boolean> = {
  key: 'statusPopupCallCenterMode',
  storeLocation: 'Server',
  defaultValue: true,
};
