import { signal, untracked } from '@angular/core';
import type { Remover } from '#foundation/contract/events';
import type { VisibleOptions } from '#ui/frame/contract/app-ref';
import type { AppHooks, ScrollPosition } from '#ui/frame/contract/app-type';
import type { Size } from '#ui/frame/contract/view-port';

/** As a scroll position: at the end, wherever that is. */
export const END = Number.MAX_VALUE;

/** Within this many pixels of the end counts as there, so that rounding never hides a new message. */
const nearEnd = 20;

interface ScrolledApp {
  readonly element: HTMLElement;
  readonly component: AppHooks;
  /** It has a place on the page, which scrolling needs. */
  readonly shown: boolean;
}

/** Where an app has scrolled to, also while it is hidden and after a restart. */
export class AppScrolling {
  /** A position is to be applied as soon as the app can. */
  readonly pending = signal(false);
  last: ScrollPosition | undefined;

  constructor(private readonly app: ScrolledApp) {}

  get element(): HTMLElement {
    return this.app.component.scrollElement?.()?.nativeElement ?? this.app.element;
  }

  get hasScrollbar(): { readonly vertical: boolean; readonly horizontal: boolean } {
    const { clientHeight, clientWidth, scrollHeight, scrollWidth } = this.element;
    return { vertical: scrollHeight > clientHeight, horizontal: scrollWidth > clientWidth };
  }

  get scrolledUp(): boolean {
    return !this.hasScrollbar.vertical || this.element.scrollTop === 0;
  }

  get scrolledDown(): boolean {
    return !this.hasScrollbar.vertical || this.pixels().top === END;
  }

  get scrolledRight(): boolean {
    return !this.hasScrollbar.horizontal || this.pixels().left === END;
  }

  get size(): Size {
    return { width: this.element.scrollWidth, height: this.element.scrollHeight };
  }

  onScroll(listener: () => void): Remover {
    const element = this.app.element;
    // Scroll events don't bubble, and the element that scrolls may not exist yet.
    const options = { capture: true, passive: true };
    const filtered = ({ target }: Event) => {
      if (target === this.element) listener();
    };
    element.addEventListener('scroll', filtered, options);
    return () => element.removeEventListener('scroll', filtered, options);
  }

  /** Before the app is hidden, which resets its element. */
  remember(): void {
    this.position();
    this.pending.set(this.last !== undefined);
  }

  /** Nothing while the app can't tell. */
  position(): ScrollPosition | undefined {
    // One that still waits to be applied is where the app belongs.
    if (!this.app.shown || untracked(this.pending)) return this.last;
    const component = this.app.component;
    const pixels = this.pixels();
    if (component.pixelToCustomScrollPos) {
      const custom = component.pixelToCustomScrollPos(pixels);
      if (custom === undefined) return undefined;
      this.last = { custom };
    } else {
      this.last = pixels;
    }
    return this.last;
  }

  setPosition(position: ScrollPosition): void {
    this.last = position;
    this.pending.set(true);
    this.applyPending();
  }

  /** An app that is hidden or has no content yet is asked again later. */
  applyPending(): void {
    if (!untracked(this.pending) || !this.last || !this.app.shown) return;
    const component = this.app.component;
    const pixels =
      this.last.custom !== undefined && component.customScrollPosToPixel
        ? component.customScrollPosToPixel(this.last.custom)
        : this.last;
    if (!pixels) return;
    this.pending.set(false);
    const { element } = this;
    const limit = (wanted: number | undefined, whole: number, visible: number) =>
      wanted !== undefined && wanted >= 0 && whole > visible ? Math.min(whole - visible, wanted) : undefined;
    const top = limit(pixels.top, element.scrollHeight, element.clientHeight);
    const left = limit(pixels.left, element.scrollWidth, element.clientWidth);
    if (top !== undefined || left !== undefined) element.scrollTo({ top, left, behavior: 'instant' });
  }

  private pixels(): ScrollPosition {
    const { clientHeight, clientWidth, scrollHeight, scrollLeft, scrollTop, scrollWidth } = this.element;
    const preferredTop = this.app.component.isEndlessScrollUp?.() ? END : 0;
    const along = (at: number, visible: number, whole: number, preferred: number) => {
      if (whole <= visible) return preferred;
      return at + visible >= whole - nearEnd ? END : at;
    };
    return {
      top: along(scrollTop, clientHeight, scrollHeight, preferredTop),
      left: along(scrollLeft, clientWidth, scrollWidth, 0),
    };
  }

  offsetTop(element: HTMLElement): number {
    const scrolled = this.element;
    const zoom = scrolled.offsetHeight ? scrolled.getBoundingClientRect().height / scrolled.offsetHeight : 1;
    const distance = element.getBoundingClientRect().top - scrolled.getBoundingClientRect().top;
    return distance / zoom + scrolled.scrollTop;
  }

  visible<T>(
    items: readonly T[],
    elementOf: (item: T) => HTMLElement | undefined,
    { insetBottom = 0, insetTop = 0, minPercent = -1 }: VisibleOptions = {},
  ): readonly T[] {
    const start = this.element.scrollTop + Math.max(0, insetTop);
    const end = this.element.scrollTop + this.element.clientHeight - Math.max(0, insetBottom);
    const shows = (top: number, height: number) => {
      if (top + height < start || top > end) return false;
      if (minPercent < 0 || height <= 1) return true;
      const seen = height - Math.max(0, top + height - end) - Math.max(0, start - top);
      return (100 * seen) / height >= minPercent || (height > end - start && seen > 0);
    };
    return items
      .flatMap((item) => {
        const element = elementOf(item);
        if (!element) return [];
        const top = this.offsetTop(element);
        const height = element.offsetHeight || element.getBoundingClientRect().height;
        return shows(top, height) ? [{ item, top }] : [];
      })
      .sort((a, b) => a.top - b.top)
      .map(({ item }) => item);
  }
}
