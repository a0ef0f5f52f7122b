import { DestroyRef, inject, linkedSignal, type Signal, signal } from '@angular/core';
import { AppRef } from '#ui/frame/contract/layout';

/** At most so long after its last move, a hand clicks what it has aimed at; a mouse that only lies there keeps nothing back. */
const aimMsecs = 3000;

/** What comes while somebody aims at an entry of a list moves it after the click, which would else meet another one. */
export function heldWhileAiming<T>(latest: Signal<T>): Signal<T> {
  const aiming = signal(false);
  let timer: ReturnType<typeof setTimeout> | undefined;
  const rest = () => {
    clearTimeout(timer);
    aiming.set(false);
  };
  const { nativeElement: app } = inject(AppRef).elementRef;
  app.addEventListener('pointermove', () => {
    clearTimeout(timer);
    aiming.set(true);
    timer = setTimeout(rest, aimMsecs);
  });
  app.addEventListener('click', rest);
  inject(DestroyRef).onDestroy(rest);
  return linkedSignal<{ readonly now: T; readonly aiming: boolean }, T>({
    source: () => ({ now: latest(), aiming: aiming() }),
    computation: ({ now, aiming }, last) => (aiming && last ? last.value : now),
  }).asReadonly();
}
