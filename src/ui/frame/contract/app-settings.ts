import type { ISettableDataEvent } from '#foundation/contract/events';

/** `Default` follows the system. */
export type AppDarkMode = 'Default' | 'Light' | 'Dark';

/** What the keys that a user chooses do inside a window. */
export type WindowHotkey =
  | 'hotkeyFocusGlobalSearch'
  | 'hotkeyNextTab'
  | 'hotkeyPrevTab'
  | 'hotkeyNextHistoryTab'
  | 'hotkeyPrevHistoryTab'
  | 'hotkeyCycleAreas';

/** How the application looks and behaves on this device, whoever is logged in. */
export abstract class AppSettingsService {
  abstract readonly appDarkMode: ISettableDataEvent<AppDarkMode>;
  /** Running calls are shown beside other apps, not in a window of their own. */
  abstract readonly preferActiveCallsAsTab: ISettableDataEvent<boolean>;
  /** The dial card also offers the operating system's own telephone. */
  abstract readonly dialWithOs: ISettableDataEvent<boolean>;
  /** As in "Alt+Shift+D"; an empty text for none. */
  abstract readonly windowHotkeys: { readonly [H in WindowHotkey]: ISettableDataEvent<string> };
}
