import { afterRenderEffect, DestroyRef, ElementRef, inject } from '@angular/core';
import { PlatformInfo } from '#foundation/contract/client';
import { isPressed } from '#ui/widgets/aim';
import { arrive, uncover } from '#ui/widgets/arrive';

const cards = '[data-stays-in-sight], notification-item';
/** In pixels; less than that leaves a button under the finger. */
const differ = (one = Number.NaN, other = Number.NaN) => !(Math.abs(one - other) <= 8);

/**
 * Others bring cards, move them and take them away. A click that was meant for what was there before reaches neither a card in
 * its new place nor what lies behind its old one.
 */
export function guardMoves(
  shown: () => unknown,
  growsUpwards: () => boolean,
): { readonly remember: () => void } {
  const column = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
  let places = new Map<Element, DOMRect | undefined>();
  const remember = () => {
    const { right } = column.getBoundingClientRect();
    // A window that grows upwards moves nothing on the screen.
    const from = growsUpwards() ? innerHeight : 0;
    const placeOf = (card: Element) => {
      const { height, left, top, width } = card.getBoundingClientRect();
      // What has no room wraps into a column that nobody sees.
      return width && left < right ? new DOMRect(left, top - from, width, height) : undefined;
    };
    places = new Map([...column.querySelectorAll(cards)].map((card) => [card, placeOf(card)]));
  };
  let hasChanged = false;
  const sizes = new ResizeObserver(() => {
    const before = places;
    remember();
    const moved = [...before].filter(([card, old]) => {
      const now = places.get(card);
      return (old || now) && (differ(old?.top, now?.top) || differ(old?.bottom, now?.bottom));
    });
    // A message offers more to the mouse, and grows.
    const isPointedAt =
      !hasChanged && !PlatformInfo.isTouch() && !!column.querySelector('notification-item:hover');
    hasChanged = false;
    if (isPointedAt || isPressed()) return;
    for (const [card, old] of moved) {
      const now = places.get(card);
      const hasLeft = differ(old?.top, now?.top);
      if (now && hasLeft) arrive(card);
      // Another card may have grown into its place.
      if (old) uncover(old, column, hasLeft ? '1' : '-1');
    }
  });
  // They make way for the field in which somebody types.
  sizes.observe(column);
  afterRenderEffect(() => {
    shown();
    hasChanged = true;
    // It tells at once, also where only their places have changed.
    for (const card of column.querySelectorAll(cards)) sizes.observe(card);
  });
  inject(DestroyRef).onDestroy(() => sizes.disconnect());
  return { remember };
}
