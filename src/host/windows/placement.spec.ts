import { describe, expect, it } from 'vitest';
import {
  type Displays,
  fixBounds,
  fixWindowBounds,
  getDefaultLoginWindowWidth,
  getDisplay,
  getMaxWindowHeight,
  keepReachable,
  placeWindow,
} from './placement';
import { restoreState } from './state-file';
import { tileWindow } from './tiling';

const screen = (x: number, width: number) => ({
  bounds: { x, y: 0, width, height: 1000 },
  workArea: { x, y: 30, width, height: 970 },
});
const one: Displays = [screen(0, 1600)];
const two: Displays = [screen(0, 1600), screen(1600, 1920)];

describe('placing a window', () => {
  const size = { width: 400, height: 200 };

  it.each([
    ['Centered', 600, 415],
    ['TopLeft', 0, 70],
    ['TopCentered', 600, 70],
    ['TopRight', 1200, 70],
    ['BottomLeft', 0, 800],
    ['BottomRight', 1200, 800],
  ] as const)('%s', (position, x, y) => {
    expect(placeWindow(position, 'Primary', size, one)).toEqual({ ...size, x, y });
  });

  it('begins below title bars only where there is room', () => {
    expect(placeWindow('TopRight', 'Primary', { ...size, height: 950 }, one).y).toBe(50);
  });

  it('takes the second screen, or the only one', () => {
    expect(placeWindow('TopLeft', 'Secondary', size, two).x).toBe(1600);
    expect(placeWindow('TopLeft', 'Secondary', size, one).x).toBe(0);
  });

  it('never covers more than the screen leaves free', () => {
    expect(placeWindow('Centered', 'Primary', { width: 5000, height: 5000 }, one)).toEqual(one[0].workArea);
    expect(placeWindow('FullScreen', 'Primary', size, one)).toEqual(one[0].workArea);
  });

  it('works sizes out from the widest screen', () => {
    expect(getDisplay(two)).toBe(two[1]);
    expect(getDefaultLoginWindowWidth([screen(0, 700)])).toBe(700);
    expect(getDefaultLoginWindowWidth(two)).toBe(900);
    expect(getMaxWindowHeight(two, 'win32')).toBe(960);
  });
});

it.each([
  ['left of all screens', { x: -2000, y: 100 }, { x: -300, y: 100 }],
  ['right of and below all', { x: 9000, y: 9000 }, { x: 3420, y: 900 }],
  ['across two screens', { x: 1500, y: 50 }, { x: 1500, y: 50 }],
])('keeps a window reachable: %s', (_, position, expected) => {
  const size = { width: 400, height: 300 };
  expect(fixWindowBounds({ ...position, ...size }, 100, two)).toEqual({ ...expected, ...size });
});

it('leaves a window at the edge that is lower than what has to stay on a screen', () => {
  const bounds = { x: 1240, y: 0, width: 360, height: 60 };
  expect(keepReachable(bounds, two)).toEqual(bounds);
});

it('tiles a window to half of its own screen, then to three quarters, and back', () => {
  const bounds = { x: 1600, y: 200, width: 1000, height: 900 };
  const lower = { bounds, workArea: { ...bounds, height: 860 } };
  const displays: Displays = [screen(0, 1600), lower];
  const sizes = [];
  let window = { x: 1700, y: 300, width: 640, height: 480 };
  for (let press = 0; press < 3; press++) {
    window = tileWindow('Right', window, displays);
    sizes.push([window.x, window.y, window.width, window.height]);
  }
  const half = [2100, 200, 500, 860];
  expect(sizes).toEqual([half, [1850, 200, 750, 860], half]);
});

it.each([
  [7, 7],
  ['12px', 12],
  ['x', 1],
  [Number.NaN, 1],
  [{}, 1],
  [undefined, 1],
])('reads the number %j as %j', (value, expected) => {
  expect(fixBounds({ x: value }, 'x', 1)).toBe(expected);
});

describe('a remembered place', () => {
  const usual = { x: 10, y: 40, width: 800, height: 600 };
  const restore = (text?: string) => restoreState(text, usual, { width: 380 }, one);

  it('is taken as it was left', () => {
    const text = '{"x":5,"y":50,"width":900,"height":700,"maximized":true,"fullscreen":false}';
    const bounds = { x: 5, y: 50, width: 900, height: 700 };
    expect(restore(text)).toEqual({ bounds, maximized: true, fullscreen: false });
  });

  it.each([undefined, '', '{', 'null', '[]', '{"x":null,"width":"?"}'])(
    'gives way to the usual one: %j',
    (text) => {
      expect(restore(text)).toEqual({ bounds: usual, maximized: false, fullscreen: false });
    },
  );

  it.each([
    ['reaches a little over the edge', { x: 1000, y: 500 }, { x: 1000, y: 500 }],
    ['was on a screen at the right', { x: 1500, y: 120 }, { x: 700, y: 120 }],
    ['was on a screen above', { x: 200, y: -500 }, { x: 200, y: 30 }],
  ])('can be taken hold of when it %s', (_, stored, expected) => {
    const size = { width: 900, height: 600 };
    expect(restore(JSON.stringify({ ...stored, ...size })).bounds).toEqual({ ...expected, ...size });
  });

  it('grows to the smallest size', () => {
    expect(restore('{"x":400,"y":100,"width":20,"height":500}').bounds.width).toBe(380);
  });
});
