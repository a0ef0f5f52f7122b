import { inject } from '@angular/core';
import { GlobalSearchService } from '#features/people/contract/search';
import { AppSettingsService } from '#ui/frame/contract/app-settings';
import { HotkeyService } from '#ui/frame/contract/hotkeys';
import { KeyboardRules } from '../keyboard/window-keyboard';

/** Before the search is there, its key counts all the same, and what is typed then waits for it. */
export function searchEarly(frame: Promise<unknown>): void {
  const [hotkeys, keyboard, search] = [
    inject(HotkeyService),
    inject(KeyboardRules),
    inject(GlobalSearchService),
  ];
  const { value = '' } = inject(AppSettingsService).windowHotkeys.hotkeyFocusGlobalSearch;
  const open = () => keyboard.openByKey(frame.then(() => search.focusGlobalSearch()));
  const remove = hotkeys.register(value, open, { ignoreGraceTime: true });
  frame.then(remove, remove);
}
