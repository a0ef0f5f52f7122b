import { afterRenderEffect, ElementRef, inject } from '@angular/core';
import { WindowKeyboard } from '#ui/frame/contract/keyboard';
import { FocusHelper } from '#ui/frame/shared/focus-helper';

/** In which one types. */
export const fieldIn = (element: HTMLElement) =>
  element.querySelector<HTMLElement>('input:not([type="range"]), textarea');

/** Whoever opens something goes on there, unless they type elsewhere. */
export function focusField(shown: () => unknown = () => true): void {
  const element = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
  const keyboard = inject(WindowKeyboard);
  afterRenderEffect(() => {
    if (!shown()) return;
    // Without a field it takes Escape, but nobody's words.
    const isWriting = FocusHelper.isTextField(document.activeElement);
    keyboard.offer(fieldIn(element) ?? (isWriting ? undefined : element));
  });
}
