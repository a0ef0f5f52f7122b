import { describe, expect, it } from 'vitest';
import type { Insets, Space } from '#ui/frame/contract/view-port';
import { FILL } from '../geometry/space';
import { defaultLayoutParameters, getZoomedLayoutParameters } from '../parameters';
import { spaceToStyles } from './styles';
import { createViewPort, type PageMeasures } from './view-port';

const page: PageMeasures = {
  size: { width: 1000, height: 800 },
  scrollbarWidth: 17,
  scrollbarWidthThin: 10,
  print: false,
  mobile: false,
  desktopHost: false,
};
const insets = (bottom: number): Insets => ({ top: 30, bottom, left: 0, right: 0 });

describe('the view port', () => {
  it('is smaller when everything is drawn larger', () => {
    expect(createViewPort(page, insets(25), 125)).toMatchObject({
      windowWidth: 800,
      windowHeight: 640,
      visualViewportSize: { width: 800, height: 640 },
      safeAreaInsets: { top: 24, bottom: 20 },
      scrollbarWidth: 13,
      keyboardVisible: false,
    });
  });

  it.each<[string, Partial<PageMeasures>, Insets | undefined, number]>([
    ['a browser', { visualSize: { width: 1000, height: 500 } }, undefined, 0],
    [
      'an iPhone with a bar of suggestions',
      { phoneShell: 'ios', visualSize: { width: 1000, height: 720 } },
      undefined,
      0,
    ],
    ['an iPhone', { phoneShell: 'ios', visualSize: { width: 1000, height: 680 } }, undefined, 120],
    ['an Android phone without a keyboard', { phoneShell: 'android' }, insets(48), 0],
    ['an Android phone', { phoneShell: 'android' }, insets(300), 300],
  ])('knows the keyboard of %s', (_, measures, safeAreaInsets, height) => {
    expect(createViewPort({ ...page, ...measures }, safeAreaInsets)).toMatchObject({
      keyboardVisible: height > 0,
      keyboardHeight: height,
    });
  });

  it.each<[PageMeasures['orientation'], boolean | undefined]>([
    [{ type: 'portrait-secondary' }, true],
    [{ type: 'landscape-secondary', angle: 0 }, false],
    [{ angle: -90 }, false],
    [{ angle: 180 }, true],
    [{ angle: 45 }, undefined],
    [undefined, undefined],
  ])('is upright or not: %o', (orientation, portrait) => {
    expect(createViewPort({ ...page, mobile: true, orientation }, undefined).portrait).toBe(portrait);
    expect(createViewPort({ ...page, orientation }, undefined).portrait).toBeUndefined();
  });
});

it('only what is taken from safe areas follows the zoom', () => {
  const parameters = { ...defaultLayoutParameters, reduceSafeAreaTop: 25 };
  expect(getZoomedLayoutParameters(parameters, 100)).toBe(parameters);
  expect(getZoomedLayoutParameters(parameters, 200)).toEqual({ ...parameters, reduceSafeAreaTop: 12 });
});

describe('a place on the page', () => {
  it.each<[string, Space, object]>([
    [
      'between two edges',
      { left: 10, right: 20 },
      { left: '10px', right: undefined, width: 'calc(100% - 30px)' },
    ],
    ['everywhere', { width: FILL }, { left: undefined, width: '100%' }],
    ['from an edge on', { left: 40, width: FILL }, { left: '40px', width: 'calc(100% - 40px)' }],
    ['at the end', { right: 0, width: 280 }, { left: undefined, right: '0px', width: '280px' }],
    ['raised', { top: -7, height: 56 }, { top: '-7px', height: '56px' }],
    ['on the common level', { zIndex: 10 }, { 'z-index': undefined }],
    ['above it', { zIndex: 600 }, { 'z-index': '600' }],
  ])('%s', (_, space, styles) => {
    expect(spaceToStyles(space)).toMatchObject(styles);
  });

  it('is nowhere for what is not shown', () => {
    expect(spaceToStyles(undefined)).toEqual({ display: 'none' });
  });
});
