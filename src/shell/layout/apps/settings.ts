import { isSignal, signal, type WritableSignal } from '@angular/core';
import { EqualityHelper } from '#foundation/contract/equality';
import type { AppType, GivenSettings } from '#ui/frame/contract/layout';

/** The settings given, or else the type's own; a signal is shared with whoever gave it. */
export function settingsSignal<S>(type: AppType<S>, given: GivenSettings<S> | undefined): WritableSignal<S> {
  if (isSignal(given)) return given as WritableSignal<S>;
  return signal((given ?? type.createSettings?.() ?? {}) as S, { equal: EqualityHelper.equals });
}

/** Whether an app that shows the one need not be opened again for the other. */
export function similarSettings<S>(type: AppType<S>, open: S, wanted: GivenSettings<S> | undefined): boolean {
  if (wanted === undefined) return true;
  const value = (isSignal(wanted) ? wanted() : wanted) as S;
  return type.similar?.(open, value) ?? EqualityHelper.equals(open, value);
}
