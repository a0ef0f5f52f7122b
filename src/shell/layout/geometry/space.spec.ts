import { describe, expect, it } from 'vitest';
import type { Space } from '#ui/frame/contract/view-port';
import {
  calcWidth,
  determineAvailableWidth,
  FILL,
  firstX,
  getRelativeInsetsFromAbsolute,
  inner,
  innerInset,
  inset,
  intersect,
  intoCalculatedSpace,
  makeSpace,
  spacesEqual,
} from './space';

const width = 1000;
const height = 800;

describe('boxes', () => {
  it('are made of whole, finite numbers', () => {
    expect(makeSpace({ width: 250.6, height: Number.POSITIVE_INFINITY, left: -0.4 })).toEqual({
      width: 251,
      left: -0,
    });
  });

  it.each<[string, Space, number | undefined, number | undefined]>([
    ['from the left', { left: 20, width: 200 }, 20, 200],
    ['from the right', { right: 10, width: 200 }, 790, 200],
    ['by a margin', { marginRight: 10, width: 200 }, 790, 200],
    ['between two edges', { left: 20, right: 30 }, 20, 950],
    ['filling up', { right: 10, width: FILL }, 0, 990],
    ['without any size', { left: 20 }, 20, undefined],
    ['without anything', {}, undefined, undefined],
  ])('lie where their fields say: %s', (_, space, x, expectedWidth) => {
    expect(firstX(space, width)).toBe(x);
    expect(calcWidth(space, width)).toBe(expectedWidth);
  });

  it('are resolved once', () => {
    const resolved = intoCalculatedSpace({ right: 10, width: 200, top: 5, height: FILL }, width, height);
    expect(resolved).toEqual({ left: 790, right: 10, width: 200, top: 5, bottom: 0, height: 795 });
    expect(intoCalculatedSpace(resolved, width, height)).toBe(resolved);
  });

  it('are equal when they cover the same place', () => {
    expect(spacesEqual({ left: 1, position: 'fixed' }, { left: 1, overflowY: 'auto' })).toBe(true);
    expect(spacesEqual({ left: 1 }, { left: 1, paddingTop: 2 })).toBe(false);
  });

  it('shrink by paddings and insets', () => {
    const padded = { left: 10, width: FILL, height: 300, paddingLeft: 5, paddingBottom: 20, maxHeight: 400 };
    expect(inner(padded)).toEqual({ left: 15, width: FILL, height: 280, maxHeight: 380 });
    expect(inset({ width: FILL, height: 300 }, { right: 7, top: 3 })).toEqual({
      right: 7,
      width: FILL,
      height: 297,
    });
    expect(innerInset(padded, { left: 1, bottom: 2 })).toEqual({
      left: 16,
      width: FILL,
      height: 278,
      maxHeight: 378,
    });
    const plain = { left: 10, width: 100 };
    expect(inner(plain)).toBe(plain);
    expect(inset(plain, { left: 0, top: 0, right: 0, bottom: 0 })).toBe(plain);
  });

  it('share what both cover', () => {
    const both = intersect(
      { left: 0, width: 500, top: 0, height: 400, zIndex: 3 },
      { left: 100, top: 50, right: 0, bottom: 0 },
      width,
      height,
    );
    expect(both).toMatchObject({ left: 100, width: 400, top: 50, height: 350, zIndex: 3 });
  });

  it('know how far window insets reach into them', () => {
    const box = { left: 10, top: 100, width: 990, height: 700 };
    expect(getRelativeInsetsFromAbsolute(box, { left: 30, top: 40, right: 5 }, width, height)).toEqual({
      left: 20,
      top: 0,
      right: 5,
      bottom: 0,
    });
  });

  it('refuse to guess a width', () => {
    expect(() => determineAvailableWidth({ left: 3 }, width)).toThrow('not suitable to determine width');
  });
});
