import { DestroyRef, inject, type Signal } from '@angular/core';
import { SettingsPage } from '../contract/settings-app';

/** For what is saved by a button, where all else is stored at once. Runs where `inject` works. */
export function guardInput(isUnsaved: Signal<boolean>): void {
  const page = inject(SettingsPage, { optional: true });
  if (page) inject(DestroyRef).onDestroy(page.stayOpenWhile(isUnsaved));
}
