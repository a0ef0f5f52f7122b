import { FlexibleConnectedPositionStrategy, type OverlayRef } from '@angular/cdk/overlay';

export type Edges = Pick<DOMRectReadOnly, 'left' | 'top' | 'right' | 'bottom'>;

/** Between a menu and what it leaves in sight, in pixels. */
const gap = 8;
const open = new Map<FlexibleConnectedPositionStrategy, HTMLElement>();
let bars = { top: 0, bottom: 0, left: 0, right: 0 };

/** A phone has its own, over the edges of the window. */
export function keepMenusBetweenBars(insets: typeof bars): void {
  bars = insets;
}

/** Something else has to stay in sight now. Where that leaves most of a menu, none of its entries moves from under the pointer. */
export function placeMenus(): void {
  for (const [strategy, pane] of open) {
    const { menu, all, ways } = surroundings(pane);
    const height = menu.bottom - menu.top;
    // Before it covers all of them, there may be another place for it.
    const sparing = ways.filter((kept, at) => !at || kept.length);
    const room = sparing.map((kept) => roomBelow(menu, all, kept)).find((seen) => seen > height / 2);
    if (room) put(pane, menu, { ...menu, bottom: menu.top + room });
    else strategy.apply();
  }
}

// Menus are placed by a library that knows the edges of the window only.
const { apply, attach, detach, dispose } = FlexibleConnectedPositionStrategy.prototype;
Object.assign(FlexibleConnectedPositionStrategy.prototype, {
  attach(this: FlexibleConnectedPositionStrategy, overlay: OverlayRef) {
    open.set(this, overlay.overlayElement);
    attach.call(this, overlay);
  },
  detach(this: FlexibleConnectedPositionStrategy) {
    open.delete(this);
    detach.call(this);
  },
  dispose(this: FlexibleConnectedPositionStrategy) {
    open.delete(this);
    dispose.call(this);
  },
  apply(this: FlexibleConnectedPositionStrategy) {
    const pane = open.get(this);
    if (pane) pane.style.translate = '';
    apply.call(this);
    if (pane) makeWay(pane);
  },
});

/** Where a menu is, with what it hides while it scrolls, and what has `data-stays-in-sight`, as whoever calls. */
function surroundings(pane: HTMLElement) {
  const [content, from] = [pane.firstElementChild, pane.getBoundingClientRect()];
  // Some scroll although there would be room.
  const most =
    Number.parseFloat(content ? getComputedStyle(content).maxHeight : '') || Number.POSITIVE_INFINITY;
  const hidden = content ? Math.max(0, Math.min(most, content.scrollHeight) - content.clientHeight) : 0;
  const menu = { left: from.left, top: from.top, right: from.right, bottom: from.bottom + hidden };
  const { top, left, right, bottom } = bars;
  const all = { left, top, right: innerWidth - right, bottom: innerHeight - bottom };
  const calls = [...document.querySelectorAll('[data-stays-in-sight]')];
  // A menu that moves away from them doesn't cover what one types instead; tooltips go by themselves.
  const fields = document.querySelectorAll(':is(input, textarea, [contenteditable=true]):focus');
  const isFree = !calls.length || pane.matches('.tooltip-pane');
  const kept = isFree ? [] : [...calls, ...fields].filter((one) => !pane.contains(one));
  const others = kept.filter((one) => !one.querySelector('.cdk-menu-trigger[aria-expanded=true]'));
  const urgent = others.filter((one) => one.matches('[data-stays-in-sight=first]'));
  // Without room for all of it, it may cover the call with which it was opened, and without room for half of it, all but who calls, or all.
  const ways = (others.length < kept.length ? [kept, others, urgent, []] : [kept]).map((elements) =>
    elements.map((one) => one.getBoundingClientRect()).filter((box) => box.height),
  );
  return { menu, all, ways };
}

function makeWay(pane: HTMLElement): void {
  const { menu, all, ways } = surroundings(pane);
  const height = menu.bottom - menu.top;
  const places = ways.map((kept) => placeBeside(menu, all, kept));
  const isEnough = (seen: number, way: number) => seen > (way ? height / 2 : height - 1);
  const place = places.find((one, way) => !!one && isEnough(one.bottom - one.top, way)) ?? places[0];
  if (place) put(pane, menu, place);
}

function put(pane: HTMLElement, menu: Edges, { left, top, bottom }: Edges): void {
  pane.style.maxHeight = bottom - top < menu.bottom - menu.top ? `${bottom - top}px` : '';
  // Some hang by their lower edge.
  pane.style.translate = '';
  const from = pane.getBoundingClientRect();
  pane.style.translate = `${left - from.left}px ${top - from.top}px`;
}

/** To touch is not to cover. */
const meet = (a: Edges, b: Edges) =>
  a.left + 1 < b.right && b.left + 1 < a.right && a.top + 1 < b.bottom && b.top + 1 < a.bottom;

/** How much of an open menu is seen when it ends above what is kept. */
export function roomBelow(menu: Edges, all: Edges, kept: readonly Edges[]): number {
  const covered = kept.filter((box) => meet(menu, box));
  return Math.min(menu.bottom, all.bottom, ...covered.map(({ top }) => top - gap)) - menu.top;
}

/** The nearest place where a menu covers nothing of what is kept; what is too high for any gets the highest. */
export function placeBeside(menu: Edges, all: Edges, kept: readonly Edges[]): Edges | undefined {
  const isInside =
    menu.left >= all.left && menu.top >= all.top && menu.right <= all.right && menu.bottom <= all.bottom;
  if (isInside && !kept.some((box) => meet(menu, box))) return menu;
  const [width, height] = [menu.right - menu.left, menu.bottom - menu.top];
  const places = roomsIn(all, kept).flatMap((room) => {
    const seen = Math.min(height, room.bottom - room.top);
    if (seen <= 0 || room.right - room.left < width) return [];
    const left = Math.max(room.left, Math.min(menu.left, room.right - width));
    const top = Math.max(room.top, Math.min(menu.top, room.bottom - seen));
    const way = Math.hypot(left - menu.left, top - menu.top);
    return [{ place: { left, top, right: left + width, bottom: top + seen }, seen, way }];
  });
  return places.sort((a, b) => b.seen - a.seen || a.way - b.way)[0]?.place;
}

/** Between and beside what is kept. */
function roomsIn(all: Edges, kept: readonly Edges[]): readonly Edges[] {
  const tops = [all.top, ...kept.map(({ bottom }) => bottom + gap)];
  const bottoms = [all.bottom, ...kept.map(({ top }) => top - gap)];
  return tops.flatMap((top) =>
    bottoms.flatMap((bottom) => {
      const beside = kept.filter((box) => box.top < bottom && box.bottom > top);
      const [left, right] = [beside.map((box) => box.left - gap), beside.map((box) => box.right + gap)];
      return beside.length
        ? [
            { ...all, top, bottom, right: Math.min(...left) },
            { ...all, top, bottom, left: Math.max(...right) },
          ]
        : [{ ...all, top, bottom }];
    }),
  );
}
