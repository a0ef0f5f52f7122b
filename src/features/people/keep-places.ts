import { DestroyRef, inject, linkedSignal, type Signal, signal } from '@angular/core';
import { AppRef } from '#ui/frame/contract/layout';

/** At most so long after its last move, a hand clicks what it has aimed at. */
const aimMsecs = 3000;

/**
 * For lists that begin with the latest: while somebody aims at one entry, a new message moves none of them, or the click
 * would open another conversation. Who comes new stands last until then.
 */
export function keepPlaces<T>(
  latest: () => readonly T[],
  keyOf: (entry: T) => unknown,
): Signal<readonly T[]> {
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
  for (const end of ['click', 'pointerleave']) app.addEventListener(end, rest);
  inject(DestroyRef).onDestroy(rest);
  return linkedSignal<{ readonly now: readonly T[]; readonly aiming: boolean }, readonly T[]>({
    source: () => ({ now: latest(), aiming: aiming() }),
    computation: ({ now, aiming }, last) => {
      if (!aiming || !last) return now;
      const places = new Map(last.value.map((entry, at) => [keyOf(entry), at]));
      const placeOf = (entry: T) => places.get(keyOf(entry)) ?? places.size;
      return now.toSorted((a, b) => placeOf(a) - placeOf(b));
    },
  }).asReadonly();
}
