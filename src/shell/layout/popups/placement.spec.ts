import { describe, expect, it } from 'vitest';
import type { PopupPlacementDirection, PreferredSize } from '#ui/frame/contract/app-type';
import type { Box } from '#ui/frame/contract/view-port';
import { defaultLayoutParameters } from '../parameters';
import { type AppLayoutInput, type ViewPort } from '../records';
import { boxesOverlap, boxOutOfWindow } from './boxes';
import { calculatePopupPlacement, type PopupContext } from './placement';

const window = { windowWidth: 1000, windowHeight: 800 } as ViewPort;
const area = { left: 0, top: 0, right: 0, bottom: 0 };
const frameless = {
  ...defaultLayoutParameters,
  popupLeftBorderWidth: 0,
  popupTopBorderWidth: 0,
  popupRightBorderWidth: 0,
  popupBottomBorderWidth: 0,
};

function place(
  anchor: Box,
  size: PreferredSize,
  direction?: PopupPlacementDirection,
  fields: Partial<PopupContext> = {},
): Box | undefined {
  const preferences = { preferPopupPlacement: direction ? [direction] : undefined };
  const popup = { preferences, popupAlignBox: anchor, calculatedWidth: 200, calculatedHeight: 100 };
  const at: PopupContext = {
    popup: popup as unknown as AppLayoutInput,
    titleBarHeight: 0,
    parameters: frameless,
    viewPort: window,
    area,
    ...fields,
  };
  return calculatePopupPlacement(at, [size], false);
}

const size = { width: 200, height: 100 };

describe('a popup', () => {
  const button = { left: 400, top: 300, width: 100, height: 40 };
  it.each<[PopupPlacementDirection, number, number]>([
    ['BottomLeftAligned', 400, 344],
    ['BottomRightAligned', 300, 344],
    ['Bottom', 350, 344],
    ['TopLeftAligned', 400, 196],
    ['RightBelow', 504, 300],
    ['RightAbove', 504, 240],
    ['RightCenter', 504, 270],
    ['LeftBelow', 196, 300],
  ])('stands where it wishes: %s', (direction, left, top) => {
    expect(place(button, size, direction)).toMatchObject({ left, top });
  });

  it('goes to the other side of a button at the edge', () => {
    expect(place({ ...button, top: 750 }, size)).toMatchObject({ left: 400, top: 646 });
    expect(place({ ...button, left: 900, top: 300 }, size)).toMatchObject({ left: 800, top: 344 });
  });

  it.each<[PopupPlacementDirection, Box, boolean]>([
    ['BottomLeftAlignedOverlap', { left: 400, top: 630, width: 100, height: 100 }, true],
    ['BottomLeftAlignedOverlap', { left: 400, top: 631, width: 100, height: 100 }, false],
    ['RightBelowOverlap', { left: 770, top: 300, width: 100, height: 40 }, true],
    ['RightBelowOverlap', { left: 771, top: 300, width: 100, height: 40 }, false],
  ])('may cover a strip of its anchor: %s, %o', (direction, anchor, fits) => {
    expect(place(anchor, size, direction) !== undefined).toBe(fits);
  });

  it('takes its natural size when it has no wish', () => {
    expect(place(button, { width: 200 }, 'BottomLeftAligned')).toEqual({
      left: 400,
      top: 344,
      width: 200,
      height: undefined,
    });
  });

  it('that is larger than the window finds no place beside its anchor', () => {
    expect(place(button, { width: 1200, height: 100 })).toBeUndefined();
  });

  it('stands in the middle, below the bars of a desktop window', () => {
    expect(place(button, size, 'Centered')).toMatchObject({ left: 400, top: 366 });
    const besideCall = { area: { ...area, right: 500 } };
    expect(place(button, size, 'Centered', besideCall)).toMatchObject({ left: 300, top: 366 });
    expect(place(button, size, 'Centered', { viewPort: { ...window, portrait: true } })).toMatchObject({
      top: 350,
    });
  });
});

it('boxes that only touch do not overlap; an open one reaches everything behind it', () => {
  const left = { left: 0, top: 0, width: 100, height: 100 };
  expect(boxesOverlap(left, { left: 100, top: 0, width: 10, height: 10 })).toBe(false);
  expect(boxesOverlap({ left: 0, top: 0, height: 100 }, { left: 900, top: 0, width: 10, height: 10 })).toBe(
    true,
  );
  expect(boxOutOfWindow(true, { left: -50, top: 0, width: 100 }, window, area)).toBe(false);
  expect(boxOutOfWindow(false, { left: -50, top: 0, width: 100 }, window, area)).toBe(true);
});
