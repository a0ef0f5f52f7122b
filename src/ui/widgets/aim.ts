import {
  afterRenderEffect,
  ChangeDetectorRef,
  DestroyRef,
  ElementRef,
  effect,
  inject,
  linkedSignal,
  type Signal,
  signal,
} from '@angular/core';
import { PlatformInfo } from '#foundation/contract/client';
import { controls } from '#ui/frame/shared/controls';
import { arrive, uncover } from './arrive';

/** At most so long after its last move, a hand presses what it has aimed at. */
const aimMsecs = 3000;
/** What moves so soon after a touch or a letter has moved because of it. Later, with a slow server, people press once more. */
const ownMsecs = { pointerdown: 500, click: 500, keydown: 500, input: 1000 };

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
 * For a menu that is made each time it opens: an entry that came or went meanwhile would take the click meant for another.
 * Until the server has told what belongs there, it still grows.
 */
export function keepAsOpened(isComplete: () => boolean = () => true): void {
  const changes = inject(ChangeDetectorRef);
  afterRenderEffect(() => {
    if (isComplete()) changes.detach();
  });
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

const ownUntil = { press: 0, text: 0 };
for (const type of ['pointerdown', 'click', 'keydown', 'input'] as const) {
  const begin = (event: Event) => {
    // Such as Escape, which closes something.
    const isText = event instanceof KeyboardEvent ? event.key.length === 1 : type === 'input';
    const by = isText ? 'text' : 'press';
    ownUntil[by] = Math.max(ownUntil[by], event.timeStamp + ownMsecs[type]);
  };
  document.addEventListener(type, begin, { capture: true });
}

/** Whether something moves or goes because of what the user has just pressed. */
export const isPressed = () => performance.now() <= ownUntil.press;
/** Or written. */
export const isOwnMove = () => isPressed() || performance.now() <= ownUntil.text;

/** A finger is nowhere before it presses: what others have just moved takes no touch that was meant for another entry. */
export function haveMoved(entries: HTMLElement): void {
  if (PlatformInfo.isTouch() && !isOwnMove()) arrive(entries);
}

/** Nor does what they uncover, by taking away what lies over it. */
export function haveTaken(element: HTMLElement): void {
  if (!PlatformInfo.isTouch() || isOwnMove() || !element.parentElement) return;
  uncover(element.getBoundingClientRect(), element.parentElement, getComputedStyle(element).zIndex);
}

/** For a list that others change on a screen for fingers. Without another answer, entries stand one below the other. */
export function watchMoves<T>(
  entries: () => readonly T[],
  keyOf: (entry: T) => unknown,
  placeOf: (entry: T, index: number) => number = (_, index) => index,
): void {
  if (!PlatformInfo.isTouch()) return;
  const list = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
  let before = new Map<unknown, number>();
  effect(() => {
    const now = new Map(entries().map((entry, index) => [keyOf(entry), placeOf(entry, index)]));
    if ([...before].some(([key, place]) => (now.get(key) ?? place) !== place)) haveMoved(list);
    before = now;
  });
}
