import { computed, inject, type Signal } from '@angular/core';
import { mediaSignal } from '#ui/widgets/media';
import { LayoutManager } from '../contract/layout';

/** Whether buttons and rows of the main window are as large as fingers need them. */
export function isForFingers(): Signal<boolean> {
  const isTouch = mediaSignal('(pointer: coarse)');
  const { smallLayout } = inject(LayoutManager);
  return computed(() => isTouch() || smallLayout());
}
