import { DestroyRef, ElementRef, inject, type Signal, signal } from '@angular/core';

/** Of the component that asks, as it changes with the window. */
export function elementSize(): Signal<{ readonly width: number; readonly height: number }> {
  const element = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
  const size = signal({ width: 0, height: 0 });
  const observer = new ResizeObserver(([entry]) => {
    if (entry) size.set({ width: entry.contentRect.width, height: entry.contentRect.height });
  });
  observer.observe(element);
  inject(DestroyRef).onDestroy(() => observer.disconnect());
  return size;
}
