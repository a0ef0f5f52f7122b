import { afterRenderEffect, ElementRef, inject } from '@angular/core';
import { PlatformInfo } from '#foundation/contract/client';

/** Whoever opens something goes on typing there; on phones, the keyboard would hide half of it. */
export function focusField(shown?: () => unknown): void {
  const element = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
  afterRenderEffect(() => {
    shown?.();
    if (PlatformInfo.isTouch()) return;
    element.querySelector<HTMLElement>('input:not([type="range"]), textarea')?.focus({ preventScroll: true });
  });
}
