import { PlatformInfo } from '#foundation/contract/client';
import type { StorageService } from '#foundation/contract/storage';
import { DesktopShellFlags } from '#foundation/platform/shell';
import { type AppDarkMode, AppSettingsService, type WindowHotkey } from '#ui/frame/contract/app-settings';
import { deviceSetting } from './device-setting';

const choices: readonly AppDarkMode[] = ['Default', 'Light', 'Dark'];

// As in a browser, whose own history would lead out of the application.
const [back, forward] = PlatformInfo.isMac() ? ['CmdOrCtrl+[', 'CmdOrCtrl+]'] : ['Alt+Left', 'Alt+Right'];
// A browser keeps the usual ones for its own tabs.
const [nextTab, prevTab] = DesktopShellFlags.desktopHost
  ? ['Ctrl+Tab', 'Ctrl+Shift+Tab']
  : ['Alt+PageDown', 'Alt+PageUp'];
const usualHotkeys: Readonly<Record<WindowHotkey, string>> = {
  hotkeyFocusGlobalSearch: 'CmdOrCtrl+K',
  hotkeyNextTab: nextTab,
  hotkeyPrevTab: prevTab,
  hotkeyNextHistoryTab: forward,
  hotkeyPrevHistoryTab: back,
  hotkeyCycleAreas: 'F6',
};
/** Tells a hotkey that was taken away from one that nobody has changed. */
const noHotkey = '-';

/** Kept where the next start finds it before the login, so that no dark room is lit up by a white page. */
export class AppSettingsServiceImpl extends AppSettingsService {
  readonly appDarkMode;
  readonly preferActiveCallsAsTab;
  readonly dialWithOs;
  readonly windowHotkeys;

  constructor(storage: StorageService) {
    super();
    this.appDarkMode = deviceSetting(
      storage,
      'appDarkMode',
      (text) => choices.find((choice) => choice === text) ?? 'Default',
    );
    this.preferActiveCallsAsTab = deviceSetting(storage, 'preferActiveCallsAsTab', (text) => text === 'true');
    this.dialWithOs = deviceSetting(storage, 'dialWithOs', (text) => text === 'true');
    const hotkey = (name: WindowHotkey) =>
      deviceSetting(
        storage,
        name,
        (text) => (text === noHotkey ? '' : text || usualHotkeys[name]),
        (value) => value || noHotkey,
      );
    this.windowHotkeys = {
      hotkeyFocusGlobalSearch: hotkey('hotkeyFocusGlobalSearch'),
      hotkeyNextTab: hotkey('hotkeyNextTab'),
      hotkeyPrevTab: hotkey('hotkeyPrevTab'),
      hotkeyNextHistoryTab: hotkey('hotkeyNextHistoryTab'),
      hotkeyPrevHistoryTab: hotkey('hotkeyPrevHistoryTab'),
      hotkeyCycleAreas: hotkey('hotkeyCycleAreas'),
    };
  }
}
