import { computed, effect, inject, type Signal } from '@angular/core';
import { mediaSignal } from '#ui/widgets/media';
import { LayoutManager } from '../contract/layout';

/** Whether buttons and rows are as large as fingers need them. */
export function isForFingers(): Signal<boolean> {
  const isTouch = mediaSignal('(pointer: coarse)');
  // There is none before the login.
  const layout = inject(LayoutManager, { optional: true });
  return computed(() => isTouch() || !!layout?.smallLayout());
}

/** For the whole page, as menus and dialogs lie outside the layout. */
export function sizeForFingers(): void {
  const isLarge = isForFingers();
  effect(() => document.documentElement.classList.toggle('density-touch', isLarge()));
}
