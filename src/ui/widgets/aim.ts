import { computed, ElementRef, inject, linkedSignal, type Signal, signal } from '@angular/core';
import { WindowHelper } from '#foundation/contract/windows';
import { controls } from '#ui/frame/shared/controls';
import { isOwnDoing } from './own-doing';

/** At most so long after its last move, a hand presses what it has aimed at. */
const aimMsecs = 3000;
/** Between two buttons, it is on its way to the next one, or leaves. */
const wayMsecs = 700;

/** The control below the pointer, or whatever a finger has just touched. */
const pointedAt = signal<Element | undefined>(undefined);
/** Not any more once it is pressed, or the hand only lies there. */
const isAim = signal(false);

/** There is one hand for the whole window. */
export function followPointer(): void {
  let timer: ReturnType<typeof setTimeout> | undefined;
  let isLeaving = false;
  const restIn = (msecs: number, hasLeft: boolean) => {
    clearTimeout(timer);
    timer = setTimeout(() => {
      isAim.set(false);
      if (hasLeft) pointedAt.set(undefined);
    }, msecs);
  };
  const take = (event: PointerEvent) => {
    const element = event.target as Element;
    const isTouch = event.pointerType === 'touch';
    // A finger that has scrolled comes back to press.
    const control = isTouch ? element : element.closest(controls);
    const isMove = event.type === 'pointermove';
    // A hand on its way hasn't left before it stops, nor has one that comes back, or below which the page changes.
    if (control ? isLeaving : isMove) {
      restIn(control ? aimMsecs : wayMsecs, !control);
      isLeaving = !control;
    }
    if (!control) return;
    // A hand that still trembles after its click would hold back what that has changed. One that has gone on aims a moment later.
    const isSoon = isMove && isOwnDoing();
    if (isSoon && control === pointedAt()) return;
    pointedAt.set(control);
    const aim = () => {
      isAim.set(true);
      restIn(aimMsecs, isTouch);
    };
    clearTimeout(timer);
    if (isSoon) timer = setTimeout(aim, wayMsecs);
    else aim();
  };
  const options = { capture: true, passive: true };
  for (const type of ['pointerdown', 'pointermove', 'pointerup', 'pointercancel'] as const)
    window.addEventListener(type, take, options);
  for (const type of ['click', 'keydown']) window.addEventListener(type, () => isAim.set(false), options);
  document.documentElement.addEventListener('mouseleave', () => restIn(wayMsecs, true));
  // In a window of another size, all stands elsewhere, unless its size follows what it shows.
  if (!WindowHelper.inWindow('Notification')) window.addEventListener('resize', () => restIn(0, true));
}

const host = () => inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;

/** What the pointer is at in there, however long it stays. */
export function injectPointedAt(place: HTMLElement = host()): Signal<Element | undefined> {
  return computed(() => {
    const control = pointedAt();
    return control !== place && place.contains(control ?? null) ? control : undefined;
  });
}

/** What somebody aims at in there. Meanwhile, nothing may come, go or move on its own, or the click would reach another one. */
export function injectAim(place: HTMLElement = host()): Signal<Element | undefined> {
  const control = injectPointedAt(place);
  return computed(() => (isAim() ? control() : undefined));
}

/**
 * For lists that others change: while somebody aims at an entry, none moves. What is said of them is always the latest; who
 * comes new stands last until then, or comes later, and who has gone stays.
 */
export function keepPlaces<T>(
  latest: () => readonly T[],
  keyOf: (entry: T) => unknown,
  { newcomers = 'last' }: { readonly newcomers?: 'last' | 'later' } = {},
): Signal<readonly T[]> {
  const aim = injectAim();
  return linkedSignal<{ readonly now: readonly T[]; readonly aiming: boolean }, readonly T[]>({
    source: () => ({ now: latest(), aiming: !!aim() }),
    computation: ({ now, aiming }, last) => {
      if (!aiming || !last) return now;
      const added = new Map(now.map((entry) => [keyOf(entry), entry]));
      const kept = last.value.map((entry) => {
        const current = added.get(keyOf(entry)) ?? entry;
        added.delete(keyOf(entry));
        return current;
      });
      // Hardly the same list, such as that of a search.
      if (2 * (now.length - added.size) < Math.max(now.length, kept.length)) return now;
      return newcomers === 'last' ? [...kept, ...added.values()] : kept;
    },
  }).asReadonly();
}
