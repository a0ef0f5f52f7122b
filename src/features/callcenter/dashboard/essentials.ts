import { DestroyRef, ElementRef, inject, type Signal, signal } from '@angular/core';
import { WindowHelper } from '#foundation/contract/windows';

const pauseMs = 2500;

/** In its own window, the dashboard keeps its bar only while somebody is there; elsewhere always. */
export function barVisible(): Signal<boolean> {
  const visible = signal(true);
  if (!WindowHelper.inWindow('CcDashboard')) return visible;
  const element = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
  let timer: ReturnType<typeof setTimeout>;
  const startEssentialsTimeout = () => {
    visible.set(true);
    clearTimeout(timer);
    timer = setTimeout(() => {
      const focused = document.activeElement;
      // Somebody may be choosing something in the bar, or in a popup.
      const isElsewhere = focused && focused !== document.body && !element.contains(focused);
      if (isElsewhere) startEssentialsTimeout();
      else visible.set(false);
    }, pauseMs);
  };
  const listening = new AbortController();
  for (const sign of ['pointermove', 'pointerdown', 'keydown'])
    addEventListener(sign, startEssentialsTimeout, { passive: true, signal: listening.signal });
  inject(DestroyRef).onDestroy(() => {
    listening.abort();
    clearTimeout(timer);
  });
  startEssentialsTimeout();
  return visible;
}
