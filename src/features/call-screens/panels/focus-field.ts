import { afterRenderEffect, ElementRef, inject } from '@angular/core';
import { WindowKeyboard } from '#ui/frame/contract/keyboard';

/** In which one types. */
export const fieldIn = (element: HTMLElement) =>
  element.querySelector<HTMLElement>('input:not([type="range"]), textarea');

/** Whoever opens something goes on typing there, unless they type elsewhere. */
export function focusField(shown?: () => unknown): void {
  const element = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
  const keyboard = inject(WindowKeyboard);
  afterRenderEffect(() => {
    shown?.();
    keyboard.offer(fieldIn(element));
  });
}
