import { computed, signal, untracked } from '@angular/core';
import type { Box } from '#ui/frame/contract/view-port';
import { layoutBox } from '../geometry/position-helper';
import type { LayoutState } from '../state/layout-state';

/** An element that gets a frame around it, wherever it goes. */
export class FramedElement {
  readonly element = signal<HTMLElement | undefined>(undefined);
  private readonly moved = signal(0);

  /** For an app, around all that belongs to it. */
  readonly box = computed<Required<Box> | undefined>(() => {
    this.moved();
    const element = this.element();
    if (!element?.isConnected) return undefined;
    return untracked(() => surround(this.parts(element), this.state.zoomPercentage()));
  });

  /** Above what the element lies in, and below what lies above that. */
  readonly zIndex = computed(() => {
    const element = this.element();
    const area = this.state.appOfElement(element)?.area();
    if (area === 'Popup') return 699;
    if (area === 'PopupImportant') return 899;
    return area === 'Navigation' || (!area && element?.closest('[data-area=QuickBar]')) ? 799 : 599;
  });

  constructor(private readonly state: LayoutState) {}

  refresh(): void {
    if (untracked(this.element)) this.moved.update((times) => times + 1);
  }

  private parts(element: HTMLElement): readonly HTMLElement[] {
    const app = this.state.appOfElement(element);
    if (app?.element !== element) return [element];
    return app.elements();
  }
}

function surround(elements: readonly HTMLElement[], zoomPercentage: number): Required<Box> | undefined {
  const rects = elements.map((element) => element.getBoundingClientRect()).filter(({ width }) => width > 0);
  if (!rects.length) return undefined;
  const left = Math.min(...rects.map((rect) => rect.left));
  const top = Math.min(...rects.map((rect) => rect.top));
  const right = Math.max(...rects.map((rect) => rect.right));
  const bottom = Math.max(...rects.map((rect) => rect.bottom));
  return layoutBox({ x: left, y: top, width: right - left, height: bottom - top }, zoomPercentage);
}
