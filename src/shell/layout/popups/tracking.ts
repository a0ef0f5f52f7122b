import { computed, signal, untracked } from '@angular/core';
import { EqualityHelper } from '#foundation/contract/equality';
import { getLogger } from '#foundation/contract/logging';
import type { Anchor } from '#ui/frame/contract/layout';
import type { Box, Size } from '#ui/frame/contract/view-port';
import type { AppRefImpl } from '../apps/app-ref';
import { layoutBox } from '../geometry/position-helper';
import { makeMeasurable } from '../pass/styles';
import type { LayoutState } from '../state/layout-state';

const log = getLogger('LayoutManager');

/** After this, a popup that still changes its size on its own is left where it is. */
const allowPopupSizeChangeForMsecs = 5000;

interface Tracked {
  anchor?: HTMLElement;
  /** As it was when last seen, for a popup whose anchor is gone. */
  anchorBox?: Box;
  size?: Size;
  /** Until when the popup may still find its size. */
  settlesUntilMs: number;
  warned?: boolean;
}

/** Watches what popups open beside and how large they are; neither tells when it changes. */
export class PopupTracking {
  /** Rises when popups have to be placed anew. */
  readonly moved = signal(0);
  readonly shown = computed(() => {
    const refs = this.state.refsOf(this.state.store.getAppsByArea('Popup'));
    return refs.filter((ref) => ref.layoutInfo().visible);
  });
  private readonly popups = new Map<string, Tracked>();
  private mouse: Box | undefined;
  private usedAtMs = 0;
  private readonly resizes = new ResizeObserver(() => this.check());

  constructor(private readonly state: LayoutState) {}

  /** Where popups open that have no anchor. */
  mouseAt({ clientX, clientY }: MouseEvent): void {
    const point = { x: clientX, y: clientY, width: 1, height: 1 };
    this.mouse = layoutBox(point, untracked(this.state.zoomPercentage));
  }

  setAnchor(appId: string, anchor: Anchor): void {
    if (!anchor) return;
    const element = 'nativeElement' in anchor ? anchor.nativeElement : anchor;
    Object.assign(this.track(appId), { anchor: element, anchorBox: this.boxOf(element) });
  }

  /** The popup that stands beside this element, which may open and close it. */
  openedAt(element: Node): AppRefImpl | undefined {
    return untracked(this.shown).findLast((ref) => this.popups.get(ref.appId)?.anchor?.contains(element));
  }

  /** There are some, but the element is in none of them. */
  areBeside(element: Element): boolean {
    const popups = untracked(this.shown);
    return popups.length > 0 && !popups.some((ref) => ref.element.contains(element));
  }

  /** Whatever somebody clicks or types may bring more into a popup, or take something away. */
  used(): void {
    this.usedAtMs = Date.now();
  }

  allowNewSize(appId: string): void {
    const popup = this.track(appId);
    popup.settlesUntilMs = Date.now() + allowPopupSizeChangeForMsecs;
    popup.warned = false;
    this.moved.update((times) => times + 1);
  }

  forget(appId: string, element?: HTMLElement): void {
    this.popups.delete(appId);
    if (element) this.resizes.unobserve(element);
  }

  /** What the popup is to stand beside, and how large its content wants to be. */
  measure(ref: AppRefImpl): { readonly alignBox: Box | undefined; readonly size: Size } {
    const popup = this.track(ref.appId);
    this.resizes.observe(ref.element);
    if (ref.element.style.display === 'none') makeMeasurable(ref.element);
    popup.anchorBox = this.alignBox(ref, popup);
    popup.size = naturalSize(ref.element);
    return { alignBox: popup.anchorBox, size: popup.size };
  }

  /** Asks for a new pass when an anchor has moved, or when a popup found another size soon after it was allowed to. */
  check(): void {
    const changed = untracked(this.shown).filter((ref) => {
      const popup = this.popups.get(ref.appId);
      if (!popup) return false;
      if (!EqualityHelper.equals(this.alignBox(ref, popup), popup.anchorBox)) return true;
      return !EqualityHelper.equals(naturalSize(ref.element), popup.size) && this.maySettle(ref.appId, popup);
    });
    if (changed.length) this.moved.update((times) => times + 1);
  }

  private maySettle(appId: string, popup: Tracked): boolean {
    if (Date.now() < Math.max(popup.settlesUntilMs, this.usedAtMs + allowPopupSizeChangeForMsecs))
      return true;
    if (!popup.warned) {
      popup.warned = true;
      log.w(
        `Popup app ${appId} did not stabilize it's size in ${allowPopupSizeChangeForMsecs} ms after appRef.setLayoutPreferences() or appRef.recalcPopupSize().`,
      )();
    }
    return false;
  }

  private track(appId: string): Tracked {
    const known = this.popups.get(appId);
    if (known) return known;
    const popup = { settlesUntilMs: Date.now() + allowPopupSizeChangeForMsecs };
    this.popups.set(appId, popup);
    return popup;
  }

  private alignBox(ref: AppRefImpl, { anchor, anchorBox }: Tracked): Box | undefined {
    const owner = untracked(() => this.state.getAppRef(ref.associateOf))?.element;
    return this.boxOf(anchor) ?? anchorBox ?? this.boxOf(owner) ?? this.mouse;
  }

  /** Nothing for an element that is not seen. */
  private boxOf(element: HTMLElement | undefined): Box | undefined {
    if (!element?.isConnected || !element.getClientRects().length) return undefined;
    return layoutBox(element.getBoundingClientRect(), untracked(this.state.zoomPercentage));
  }
}

/** With what a limited height hides. */
function naturalSize({ offsetHeight, offsetWidth, scrollHeight }: HTMLElement): Size {
  return { width: offsetWidth, height: Math.max(offsetHeight, scrollHeight) };
}
