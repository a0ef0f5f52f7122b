import { DestroyRef, InjectionToken, inject, type Signal, signal } from '@angular/core';

const lookMsecs = 60_000;
const startOfDay = () => new Date().setHours(0, 0, 0, 0);

/** When the present day began. Timers stand still while a computer sleeps, so none waits for midnight. */
export const TODAY = new InjectionToken<Signal<number>>('TODAY', {
  factory() {
    const today = signal(startOfDay());
    const look = () => today.set(startOfDay());
    const timer = setInterval(look, lookMsecs);
    document.addEventListener('visibilitychange', look);
    inject(DestroyRef).onDestroy(() => {
      clearInterval(timer);
      document.removeEventListener('visibilitychange', look);
    });
    return today.asReadonly();
  },
});
