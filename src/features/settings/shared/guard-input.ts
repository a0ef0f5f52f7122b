import { DestroyRef, effect, inject, type Signal } from '@angular/core';
import { FormStateDirective, FormTabDirective } from '#ui/forms/fields/form-state.directive';
import { SettingsPage } from '../contract/settings-app';

/**
 * For what is saved by a button, where all else is stored at once: it does not go by the way with the page of settings,
 * nor with the form of somebody else whose settings these are. Runs where `inject` works.
 */
export function guardInput(isUnsaved: Signal<boolean>): void {
  const page = inject(SettingsPage, { optional: true });
  const form = inject(FormStateDirective, { optional: true });
  const tab = inject(FormTabDirective, { optional: true });
  if (page) inject(DestroyRef).onDestroy(page.stayOpenWhile(isUnsaved));
  else if (form)
    effect((onCleanup) => onCleanup(form.state().addDraft({ tab: tab?.name() ?? '', isUnsaved })));
}
