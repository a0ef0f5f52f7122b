import { afterRenderEffect, ElementRef, inject } from '@angular/core';
import { PlatformInfo } from '#foundation/contract/client';

/** In which one types. */
export const fieldIn = (element: HTMLElement) =>
  element.querySelector<HTMLElement>('input:not([type="range"]), textarea');

export const isTextField = (element: Element | null | undefined): element is HTMLElement =>
  !!element?.matches(
    'textarea, select, [contenteditable="true"], input:not([type="button"], [type="submit"], [type="checkbox"], [type="radio"], [type="range"])',
  );

/** Whoever opens something goes on typing there, unless they type elsewhere; on phones, the keyboard would hide half of it. */
export function focusField(shown?: () => unknown): void {
  const element = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
  afterRenderEffect(() => {
    shown?.();
    const isElsewhere = isTextField(document.activeElement) && !element.contains(document.activeElement);
    if (!PlatformInfo.isTouch() && !isElsewhere) fieldIn(element)?.focus({ preventScroll: true });
  });
}
