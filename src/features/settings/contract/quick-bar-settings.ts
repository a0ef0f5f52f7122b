import type { Signal } from '@angular/core';
import { injectSetting, type StoredSettingInfo } from '#ui/frame/contract/settings-store';
import { dataEventToSignal } from '#ui/frame/contract/signals';

const stored = (name: string, defaultValue: boolean): StoredSettingInfo<boolean> => ({
  key: `quickbar.${name}`,
  storeLocation: 'Server',
  defaultValue,
});

/** Ready-made arrangements of the window, and the strip with which they are always at hand. */
export const quickBarSettings = {
  /** Most people arrange their window once. */
  shown: stored('shown', false),
  sidebarChat: stored('chat', true),
  sidebarChatRooms: stored('chat.rooms', true),
  sidebarDashboard: stored('dashboard', true),
};

export const quickBarSetting = (name: keyof typeof quickBarSettings): Signal<boolean> =>
  dataEventToSignal(injectSetting(quickBarSettings[name]));
