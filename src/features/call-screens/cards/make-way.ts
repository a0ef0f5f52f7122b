import {
  afterRenderEffect,
  computed,
  DestroyRef,
  ElementRef,
  inject,
  type Signal,
  signal,
  untracked,
} from '@angular/core';
import { AppRef, LayoutManager } from '#ui/frame/contract/layout';
import { FocusHelper } from '#ui/frame/shared/focus-helper';
import { CallPlaces } from '../shared/call-places';
import type { MeasuredDirective } from './measured.directive';

/** Where the user is, and what must be in sight there. */
interface InUse {
  readonly place: unknown;
  readonly elements: readonly Element[];
}

const overlaps = (a: DOMRect, b: DOMRect) =>
  a.left < b.right && b.left < a.right && a.top < b.bottom && b.top < a.bottom;

function followFocus(): Signal<Element | undefined> {
  // The cards come with the first call or message, while somebody types.
  const focused = signal(document.activeElement ?? undefined);
  const listening = new AbortController();
  const follow = ({ target }: Event) => focused.set(target instanceof Element ? target : undefined);
  document.addEventListener('focusin', follow, { signal: listening.signal });
  inject(DestroyRef).onDestroy(() => listening.abort());
  return focused;
}

/** In pixels, from the edges of the window. */
interface Place {
  readonly top: number;
  readonly left: number;
  readonly width: number;
}

const gap = 8;

/** New messages don't cover the field in which one types: they stand below it then, or above. */
export function clearOfField(notices: () => MeasuredDirective): Signal<Place | undefined> {
  const focused = followFocus();
  const place = signal<Place | undefined>(undefined);
  let home = new DOMRect();
  afterRenderEffect(() => {
    const [{ element, size }, field] = [notices(), focused()];
    const { height } = size();
    const now = element.getBoundingClientRect();
    if (!untracked(place)) home = now;
    // Nothing moves away from whoever answers.
    if (field && element.contains(field)) return;
    const used = field && height && FocusHelper.isTextField(field);
    const box = used ? field.getBoundingClientRect() : new DOMRect();
    const wanted = new DOMRect(home.x, home.y, home.width, height);
    if (!used || !overlaps(wanted, box)) {
      place.set(undefined);
      return;
    }
    const below = box.bottom + gap;
    const top = below + height <= innerHeight ? below : Math.max(0, box.top - gap - height);
    place.set({ top, left: home.left, width: home.width });
  });
  return place;
}

/**
 * The cards of running calls never cover what the user has just opened: a popup, what a search has found, or a form beside its
 * list; nor the field in which they type. Once all that is left, they come back.
 */
export function makeWay(cards: () => unknown): void {
  const [layout, places] = [inject(LayoutManager), inject(CallPlaces)];
  const element = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
  const focused = followFocus();
  inject(DestroyRef).onDestroy(() => places.inWay.set(false));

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
