import { afterRenderEffect, ElementRef, inject } from '@angular/core';
import { PlatformInfo } from '#foundation/contract/client';
import { FocusHelper } from '#ui/frame/shared/focus-helper';

/** In which one types. */
export const fieldIn = (element: HTMLElement) =>
  element.querySelector<HTMLElement>('input:not([type="range"]), textarea');

/** Whoever opens something goes on typing there, unless they type elsewhere; on phones, the keyboard would hide half of it. */
export function focusField(shown?: () => unknown): void {
  const element = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
  afterRenderEffect(() => {
    shown?.();
    const isElsewhere =
      FocusHelper.isTextField(document.activeElement) && !element.contains(document.activeElement);
    if (!PlatformInfo.isTouch() && !isElsewhere) fieldIn(element)?.focus({ preventScroll: true });
  });
}
