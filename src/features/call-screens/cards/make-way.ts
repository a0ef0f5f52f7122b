import {
  afterRenderEffect,
  computed,
  DestroyRef,
  ElementRef,
  inject,
  signal,
  untracked,
} from '@angular/core';
import { AppRef, LayoutManager } from '#ui/frame/contract/layout';
import { FocusHelper } from '#ui/frame/shared/focus-helper';
import { CallPlaces } from '../shared/call-places';

/** Where the user is, and what must be in sight there. */
interface InUse {
  readonly place: unknown;
  readonly elements: readonly Element[];
}

const overlaps = (a: DOMRect, b: DOMRect) =>
  a.left < b.right && b.left < a.right && a.top < b.bottom && b.top < a.bottom;

/**
 * The cards of running calls never cover what the user has just opened: a popup, what a search has found, or a form beside its
 * list; nor the field in which they type. Once all that is left, they come back.
 */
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

  const cardsApp = inject(AppRef);
  const inUse = computed((): InUse => {
    const isOpen = (app: AppRef) => app.layoutInfo().visible;
    const popup = layout
      .getAllAppRefs('Popup')
      .findLast((app) => isOpen(app) && app.ownerAppId !== cardsApp.appId);
    if (popup) return { place: popup.appId, elements: [popup.elementRef.nativeElement] };
    const field = focused();
    const center = layout.getCurrentCenterAppRefs().filter(isOpen);
    const beside = center.length > 1 ? center.map(({ elementRef }) => elementRef.nativeElement) : [];
    return {
      place: center.length > 1 ? 'beside' : field?.closest('[data-area]'),
      elements: field && FocusHelper.isTextField(field) ? [field, ...beside] : beside,
    };
  });
  let before: unknown;
  afterRenderEffect(() => {
    const { place, elements } = inUse();
    cards();
    // From one field to the next, they stay away.
    if (untracked(places.inWay) && place === before) return;
    before = place;
    const used = elements.filter((one) => !element.contains(one)).map((one) => one.getBoundingClientRect());
    const covers = (card: Element) => used.some((box) => overlaps(card.getBoundingClientRect(), box));
    places.inWay.set([...element.querySelectorAll('.call')].some(covers));
  });
}
