import { afterRenderEffect, ElementRef, inject } from '@angular/core';
import { PlatformInfo } from '#foundation/contract/client';

/** In which one types. */
export const fieldIn = (element: HTMLElement) =>
  element.querySelector<HTMLElement>('input:not([type="range"]), textarea');

/** Whoever opens something goes on typing there; on phones, the keyboard would hide half of it. */
export function focusField(shown?: () => unknown): void {
  const element = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
  afterRenderEffect(() => {
    shown?.();
    if (!PlatformInfo.isTouch()) fieldIn(element)?.focus({ preventScroll: true });
  });
}
