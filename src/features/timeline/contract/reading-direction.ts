import type { StoredSettingInfo } from '#ui/frame/contract/settings-store';

/** The newest call stands at the top also where the user reads the own calls among other things. */
export const myCallsTimelineNewTopOldBottom: StoredSettingInfo<boolean> = {
  key: 'myCallsTimelineNewTopOldBottom',
  storeLocation: 'Server',
  defaultValue: false,
};
