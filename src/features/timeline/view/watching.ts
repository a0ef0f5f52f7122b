import { DestroyRef, effect, inject, signal, type WritableSignal } from '@angular/core';
import { NotificationSettingsService } from '#features/notifications/contract/notification-settings';
import { appInSight } from '#features/phone-shell/contract/in-sight';
import type { AppRef } from '#ui/frame/contract/layout';

/** Whether the user looks at an app: it is on the screen, and their keyboard is in this window, unless that may be elsewhere. */
export function followWatched(app: AppRef, watched: WritableSignal<boolean>): void {
  const setting = inject(NotificationSettingsService, { optional: true })?.useFocusForMarkRead;
  const isFocused = () =>
    (document.hasFocus() || setting?.value === false) &&
    document.visibilityState === 'visible' &&
    !!appInSight.value;
  const focused = signal(isFocused());
  const check = () => focused.set(isFocused());
  const listening = new AbortController();
  const options = { signal: listening.signal };
  inject(DestroyRef).onDestroy(() => listening.abort());
  inject(DestroyRef).onDestroy(appInSight.on(check));
  inject(DestroyRef).onDestroy(setting?.on(check) ?? (() => {}));
  window.addEventListener('focus', check, options);
  window.addEventListener('blur', check, options);
  document.addEventListener('visibilitychange', check, options);
  effect(() => watched.set(focused() && app.layoutInfo().visible));
}
