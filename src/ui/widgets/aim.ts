import { DestroyRef, ElementRef, effect, inject, linkedSignal, type Signal, signal } from '@angular/core';
import { PlatformInfo } from '#foundation/contract/client';
import { controls } from '#ui/frame/shared/controls';
import { arrive } from './arrive';

/** At most so long after its last move, a hand presses what it has aimed at. */
const aimMsecs = 3000;

/**
 * What somebody aims at in there: the control below the pointer, or whatever a finger has just touched. As long as there is
 * something, nothing may come, go or move on its own, or the click would reach another one. It ends with the click.
 */
export function injectAim(
  place: HTMLElement = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement,
): Signal<Element | undefined> {
  const aim = signal<Element | undefined>(undefined);
  let timer: ReturnType<typeof setTimeout> | undefined;
  const rest = () => {
    clearTimeout(timer);
    aim.set(undefined);
  };
  const take = ({ target, pointerType }: PointerEvent) => {
    const element = target as Element;
    const isTouch = pointerType === 'touch';
    // Between two buttons, the hand is on its way to the next one.
    const control = isTouch ? element : element.closest(controls);
    if (!control || control === place || !place.contains(control)) return;
    clearTimeout(timer);
    aim.set(control);
    timer = setTimeout(rest, aimMsecs);
  };
  const end = new AbortController();
  const options = { capture: true, passive: true, signal: end.signal };
  for (const type of ['pointerdown', 'pointermove', 'pointerup', 'pointercancel'] as const)
    place.addEventListener(type, take, options);
  place.addEventListener('click', rest, options);
  // A finger that has scrolled comes back to press.
  const leave = ({ pointerType }: PointerEvent) => pointerType !== 'touch' && rest();
  place.addEventListener('pointerleave', leave, { signal: end.signal });
  // Whoever types, or presses something else, is done here.
  const turnAway = ({ target }: Event) => !place.contains(target as Node) && rest();
  document.addEventListener('pointerdown', turnAway, options);
  document.addEventListener('keydown', rest, options);
  inject(DestroyRef).onDestroy(() => {
    end.abort();
    rest();
  });
  return aim.asReadonly();
}

/**
 * For lists that others change: while somebody aims at an entry, none moves. What is said of them is always the latest; who
 * comes new stands last until then, or comes later where the list grows upwards, and who has gone stays.
 */
export function keepPlaces<T>(
  latest: () => readonly T[],
  keyOf: (entry: T) => unknown,
  { newcomers = 'last' }: { readonly newcomers?: 'last' | 'later' } = {},
): Signal<readonly T[]> {
  const aim = injectAim();
  const element = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
  const kept = linkedSignal<{ readonly now: readonly T[]; readonly aiming: boolean }, readonly T[]>({
    source: () => ({ now: latest(), aiming: !!aim() }),
    computation: ({ now, aiming }, last) => {
      if (!aiming || !last) return now;
      const added = new Map(now.map((entry) => [keyOf(entry), entry]));
      const kept = last.value.map((entry) => {
        const current = added.get(keyOf(entry)) ?? entry;
        added.delete(keyOf(entry));
        return current;
      });
      return newcomers === 'last' ? [...kept, ...added.values()] : kept;
    },
  });
  let before: readonly unknown[] = [];
  effect(() => {
    const keys = kept().map(keyOf);
    if (before.some((key, place) => place < keys.length && key !== keys[place])) haveMoved(element);
    before = keys;
  });
  return kept.asReadonly();
}

/** A finger is nowhere before it presses. What was under it a moment ago, it still means. */
export function haveMoved(entries: HTMLElement): void {
  if (PlatformInfo.isTouch()) arrive(entries);
}
