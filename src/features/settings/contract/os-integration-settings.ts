import { environment } from '#foundation/contract/client';
import type { WindowSettings } from '#host/contract/host-settings';
import type { StoredSettingInfo } from '#ui/frame/contract/settings-store';

const stored = <T>(key: string, defaultValue: T): StoredSettingInfo<T> => ({
  key: `os-integration.${key}`,
  storeLocation: 'Local',
  defaultValue,
});

const closed: WindowSettings = { openAtStart: false, alwaysOnTop: false };

/**
 * How the desktop application and the operating system work together, as the user wants it: read and changed with the
 * `SettingsStoreService` or `bindStored`. One window hands all of it to the host.
 */
export const osIntegrationSettings = {
  telHandler: stored('telHandler', true),
  customSchemeHandler: stored('customSchemeHandler', true),
  autostart: stored('autostart', environment.production),

  // Keys that work in every program, as in "Alt+Shift+D"; an empty text for none.
  hotkeyDial: stored('hotkeyDial', 'Alt+Shift+D'),
  hotkeySearch: stored('hotkeySearch', 'Alt+Shift+S'),
  hotkeyAcceptCall: stored('hotkeyAcceptCall', ''),
  hotkeyHangupCall: stored('hotkeyHangupCall', ''),
  hotkeyMuteCall: stored('hotkeyMuteCall', ''),
  hotkeyVcard: stored('hotkeyVcard', ''),
  hotkeyExtendBusyReworking: stored('hotkeyExtendBusyReworking', ''),
  hotkeyEndBusyReworking: stored('hotkeyEndBusyReworking', ''),

  /** Absent for the times that the host knows. */
  osIdleTimeoutMsecs: stored<number | undefined>('osIdleTimeoutMsecs', undefined),
  osExtendedIdleTimeoutMsecs: stored<number | undefined>('osExtendedIdleTimeoutMsecs', undefined),
  dndOnNotPresent: stored('dndOnNotPresent', true),
  dndOnQuietHours: stored('dndOnQuietHours', true),
  dndOnBusy: stored('dndOnBusy', true),
  dndOnPresentationMode: stored('dndOnPresentationMode', true),

  /** Ask before a number from another program is called. */
  confirmDialout: stored('confirmDialout', true),
  normalizeDialout: stored('normalizeDialout', false),

  presenceWindowSettings: stored('presenceWindowSettings', closed),
  ccDashboardWindowSettings: stored('ccDashboardWindowSettings', closed),
  /** Who opens the window by hand is told that it can open by itself. */
  presenceWinAutostartReminder: stored('presenceWinAutostartReminder', true),
  ccDashboardWinAutostartReminder: stored('ccDashboardWinAutostartReminder', true),
  activeCallWindowAlwaysOnTop: stored('activeCallWindowAlwaysOnTop', false),
  /** How long the window with calls still shows how the last one ended. */
  activeCallsWindowDurationMs: stored('activeCallsWindowDurationMs', 5000),
  openTqWindowOnOnline: stored('openTqWindowOnOnline', true),
  tqWindowAlwaysOnTop: stored('tqWindowAlwaysOnTop', false),

  executeFileOnAllCallsEnabled: stored('executeFileOnAllCallsEnabled', true),
  executeFileOnOwnCallsEnabled: stored('executeFileOnOwnCallsEnabled', true),
  executeFileOnOwnCallsEndedEnabled: stored('executeFileOnOwnCallsEndedEnabled', true),
  executeFileOnOwnCallsAcceptedEnabled: stored('executeFileOnOwnCallsAcceptedEnabled', true),
} as const;
