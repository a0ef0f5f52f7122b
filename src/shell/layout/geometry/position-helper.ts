import { ElementRef } from '@angular/core';
import type { Box, Space, ViewPortInfo } from '#ui/frame/contract/view-port';
import { inner, intoCalculatedSpace } from './space';

type WindowInfo = Pick<ViewPortInfo, 'windowWidth' | 'windowHeight' | 'zoomPercentage'>;
type Parent = ElementRef<HTMLElement> | HTMLElement | Space;

const ifFinite = (value: number | undefined) => (Number.isFinite(value) ? value : undefined);

function toPage(box: Partial<Box>, zoom: number): Partial<Box> {
  const scaled = (length: number | undefined) => ifFinite((length ?? Number.NaN) * zoom);
  return {
    left: scaled(box.left),
    top: scaled(box.top),
    width: scaled(box.width),
    height: scaled(box.height),
  };
}

function elementOf(parent: Parent | undefined): HTMLElement | undefined {
  const element = parent instanceof ElementRef ? parent.nativeElement : parent;
  return element instanceof HTMLElement ? element : undefined;
}

/** From a rectangle of the page to one of the layout. */
export function layoutBox(
  { height, width, x, y }: Pick<DOMRectReadOnly, 'x' | 'y' | 'width' | 'height'>,
  zoomPercentage: number,
): Required<Box> {
  const zoom = zoomPercentage / 100;
  return { left: x / zoom, top: y / zoom, width: width / zoom, height: height / zoom };
}

/** Between the pixels of the page, which a zoom makes larger, and those of the layout. */
export const PositionHelper = {
  /** Where something on the page lies for an element that is positioned inside its offset parent. */
  relativePosition(
    info: WindowInfo,
    { height, width, x = Number.NaN, y = Number.NaN }: Partial<DOMRectReadOnly>,
    element: ElementRef<HTMLElement> | HTMLElement,
  ): Partial<Box> | undefined {
    const parent = elementOf(element)?.offsetParent;
    if (!parent || !Number.isFinite(x) || !Number.isFinite(y)) return undefined;
    const zoom = info.zoomPercentage / 100;
    const origin = parent.getBoundingClientRect();
    return {
      left: (x - origin.left) / zoom - parent.clientLeft,
      top: (y - origin.top) / zoom - parent.clientTop,
      width: ifFinite((width ?? Number.NaN) / zoom),
      height: ifFinite((height ?? Number.NaN) / zoom),
    };
  },

  /** Where a box of the layout lies on the page; with a parent, the box is given inside it. */
  viewPortPosition(info: WindowInfo, box: Space | Partial<Box>, parent?: Parent): Partial<Box> {
    const placed = toPage(
      intoCalculatedSpace(box, info.windowWidth, info.windowHeight),
      info.zoomPercentage / 100,
    );
    const origin = parent && PositionHelper.getInnerViewPortPosition(info, parent);
    return {
      ...placed,
      left: (placed.left ?? 0) + (origin?.left ?? 0),
      top: (placed.top ?? 0) + (origin?.top ?? 0),
    };
  },

  /** Without borders or paddings. */
  getInnerViewPortPosition(info: WindowInfo, parent: Parent): Partial<Box> {
    const zoom = info.zoomPercentage / 100;
    const element = elementOf(parent);
    if (!element) {
      const space = inner(intoCalculatedSpace(parent as Space, info.windowWidth, info.windowHeight));
      return toPage(space, zoom);
    }
    const { height, left, top, width } = element.getBoundingClientRect();
    const [borderLeft, borderTop] = [element.clientLeft * zoom, element.clientTop * zoom];
    return {
      left: left + borderLeft,
      top: top + borderTop,
      width: width - borderLeft,
      height: height - borderTop,
    };
  },

  getOuterViewPortPosition(info: WindowInfo, parent: Parent): Partial<Box> {
    const element = elementOf(parent);
    if (!element)
      return toPage(
        intoCalculatedSpace(parent as Space, info.windowWidth, info.windowHeight),
        info.zoomPercentage / 100,
      );
    const { height, left, top, width } = element.getBoundingClientRect();
    return { left, top, width, height };
  },
};
