import {
  afterRenderEffect,
  computed,
  DestroyRef,
  ElementRef,
  inject,
  signal,
  untracked,
} from '@angular/core';
import { searchResultsApp } from '#features/people/contract/apps';
import { LayoutManager } from '#ui/frame/contract/layout';
import { FocusHelper } from '#ui/frame/shared/focus-helper';
import { CallPlaces } from '../shared/call-places';

/** Where the user is, and what must be in sight there. */
interface InUse {
  readonly place: unknown;
  readonly element?: Element;
}

const overlaps = (a: DOMRect, b: DOMRect) =>
  a.left < b.right && b.left < a.right && a.top < b.bottom && b.top < a.bottom;

/** The cards of running calls never cover the field in which the user types, nor what a search has found; once both are left, they come back. */
export function makeWay(cards: () => unknown): void {
  const [layout, places] = [inject(LayoutManager), inject(CallPlaces)];
  const element = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
  const focused = signal<Element | undefined>(undefined);
  const listening = new AbortController();
  const follow = ({ target }: Event) => focused.set(target instanceof Element ? target : undefined);
  document.addEventListener('focusin', follow, { signal: listening.signal });
  inject(DestroyRef).onDestroy(() => {
    listening.abort();
    places.inWay.set(false);
  });

  const inUse = computed((): InUse => {
    const results = layout.getAppRefsByType(searchResultsApp).find((app) => app.layoutInfo().visible);
    if (results) return { place: results.appId, element: results.elementRef.nativeElement };
    const field = focused();
    return {
      place: field?.closest('[data-area]'),
      element: FocusHelper.isTextField(field) ? field : undefined,
    };
  });
  let before: unknown;
  afterRenderEffect(() => {
    const { place, element: used } = inUse();
    cards();
    // From one field to the next, they stay away.
    if (untracked(places.inWay) && place === before) return;
    before = place;
    const covers = (card: Element) =>
      !!used && overlaps(card.getBoundingClientRect(), used.getBoundingClientRect());
    places.inWay.set(!element.contains(used ?? null) && [...element.querySelectorAll('.call')].some(covers));
  });
}
