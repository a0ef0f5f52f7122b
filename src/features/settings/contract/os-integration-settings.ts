import { hostSettings } from '#host/contract/host-settings';
import type { StoredSettingInfo } from '#ui/frame/contract/settings-store';

const stored = <T>(key: string, defaultValue: T): StoredSettingInfo<T> => ({
  key: `os-integration.${key}`,
  storeLocation: 'Local',
  defaultValue,
});

type HostSettingInfos = {
  readonly [Name in keyof typeof hostSettings]: StoredSettingInfo<(typeof hostSettings)[Name]>;
};

/**
 * How the desktop application and the operating system work together, as the user wants it: read and changed with the
 * `SettingsStoreService` or `bindStored`. One window hands all of it to the host.
 */
export const osIntegrationSettings = {
  ...(Object.fromEntries(
    Object.entries(hostSettings).map(([name, defaultValue]) => [name, stored(name, defaultValue)]),
  ) as unknown as HostSettingInfos),

  telHandler: stored('telHandler', true),
  customSchemeHandler: stored('customSchemeHandler', true),

  // Keys that work in every program, as in "Alt+Shift+D"; an empty text for none.
  hotkeyDial: stored('hotkeyDial', 'Alt+Shift+D'),
  hotkeySearch: stored('hotkeySearch', 'Alt+Shift+S'),
  hotkeyAcceptCall: stored('hotkeyAcceptCall', ''),
  hotkeyHangupCall: stored('hotkeyHangupCall', ''),
  hotkeyMuteCall: stored('hotkeyMuteCall', ''),
  hotkeyVcard: stored('hotkeyVcard', ''),
  hotkeyExtendBusyReworking: stored('hotkeyExtendBusyReworking', ''),
  hotkeyEndBusyReworking: stored('hotkeyEndBusyReworking', ''),

  /** Ask before a number from another program is called. */
  confirmDialout: stored('confirmDialout', true),
  normalizeDialout: stored('normalizeDialout', false),

  /** Who opens the window by hand is told that it can open by itself. */
  presenceWinAutostartReminder: stored('presenceWinAutostartReminder', true),
  ccDashboardWinAutostartReminder: stored('ccDashboardWinAutostartReminder', true),
  /** How long the window with calls still shows how the last one ended. */
  activeCallsWindowDurationMs: stored('activeCallsWindowDurationMs', 5000),
} as const;
