import { expect, it } from 'vitest';
import { tileStyle, videoLayouts } from './calculators';
import {
  isSameRequest,
  participantsAreaScroll,
  type Rect,
  type VideoLayoutMethod,
  type VideoLayoutRequest,
  videoLayoutRequest,
} from './layout';

const people = (count: number) => Array.from({ length: count }, (_, index) => `p${index + 1}`);
const numbers = ({ x, y, width, height }: Rect) => [x, y, width, height];

function layOut(
  method: VideoLayoutMethod,
  count: number,
  size: string,
  more: Partial<VideoLayoutRequest> = {},
) {
  const [availableWidth = 0, availableHeight = 0] = size.split('x').map(Number);
  const request = videoLayoutRequest({
    method,
    participantIds: people(count),
    availableWidth,
    availableHeight,
    ...more,
  });
  const result = videoLayouts[method].calculateLayout(request);
  const rects = Object.fromEntries([...result.rectByParticipantId].map(([id, rect]) => [id, numbers(rect)]));
  return { result, rects };
}

it.each<[VideoLayoutMethod, string, number[]]>([
  ['Grid', '900x600', [1, 2, 2, 2, 3, 3, 3, 3, 3, 4]],
  ['Grid', '600x900', [1, 1, 2, 2, 3, 3, 3, 3, 3, 4]],
  ['Grid', '300x900', [1, 2, 1, 2, 3, 3, 3, 3, 3, 4]],
  ['PreferColumns', '900x600', [1, 2, 3, 2, 3, 3, 4, 4, 4, 4]],
  ['PreferColumns', '600x900', [1, 1, 2, 2, 2, 2, 2, 2, 2, 2]],
  ['PreferColumns', '300x900', [1, 1, 1, 2, 2, 2, 2, 2, 2, 2]],
])('%s in %s has, for 1 to 10 people, the columns %j', (method, size, expected) => {
  const columns = expected.map((_, index) => {
    const { rects } = layOut(method, index + 1, size);
    return Object.values(rects).filter(([, y]) => y === 0).length;
  });
  expect(columns).toEqual(expected);
});

it('centres the last row of a grid', () => {
  expect(layOut('Grid', 5, '1000x600').rects).toEqual({
    p1: [0, 0, 330, 298],
    p2: [334, 0, 330, 298],
    p3: [668, 0, 330, 298],
    p4: [167, 302, 330, 298],
    p5: [501, 302, 330, 298],
  });
  expect(layOut('Grid', 0, '1000x600').rects).toEqual({});
});

it.each<[VideoLayoutMethod, object]>([
  ['Focus', { p1: [0, 0, 750, 600], p2: [0, 0, 246, 298], p3: [0, 302, 246, 298] }],
  ['FocusParticipantsBottom', { p1: [0, 0, 1000, 450], p2: [0, 0, 500, 146], p3: [504, 0, 500, 146] }],
  ['FocusParticipantsTop', { p1: [0, 150, 1000, 450], p2: [0, 0, 500, 146], p3: [504, 0, 500, 146] }],
])('%s shows one person large beside the others', (method, expected) => {
  expect(layOut(method, 3, '1000x600').rects).toEqual(expected);
  expect(layOut(method, 1, '1000x600').rects).toEqual({ p1: [0, 0, 1000, 600] });
});

it('scrolls a strip that is too short', () => {
  const { result, rects } = layOut('Focus', 20, '1000x300', { scrollbarWidth: 16 });
  expect(rects.p2).toEqual([0, 0, 76, 100]);
  expect(rects.p20).toEqual([80, 6 * 104, 76, 100]);
  expect([
    participantsAreaScroll(result),
    participantsAreaScroll(layOut('Focus', 3, '1000x600').result),
  ]).toEqual([true, false]);
});

it('breaks a strip where the pictures grow by it, and centres the rest', () => {
  const { rects } = layOut('Focus', 6, '1000x300', { focusParticipantPercentage: 40 });
  const rows = Object.groupBy(Object.values(rects).slice(1), ([, y]) => String(y));
  expect(Object.values(rows).map((row) => row?.length)).toEqual([3, 2]);
  expect(rects.p5?.[0]).toBe(0.5 * 198);
});

it('lets the strip float above the focus', () => {
  const floating = { focusParticipantsHover: true, duplicateFocusPerson: true, focusParticipantId: 'p2' };
  const { rects } = layOut('FocusExperimental', 2, '1000x600', floating);
  expect(rects).toEqual({
    p1: [0, 0, 246, 138],
    p2: [0, 0, 1000, 600],
    'p2-focused': [0, 142, 246, 138],
  });
});

it('completes and corrects a request', () => {
  const request = (fields: Partial<VideoLayoutRequest>) => {
    const size = { availableWidth: 100.7, availableHeight: 100 };
    const done = videoLayoutRequest({ ...size, participantIds: ['a', 'b'], ...fields });
    return [done.focusParticipantId, done.focusParticipantPercentage, done.gap];
  };
  expect(request({ focusParticipantId: 'gone', gap: Number.NaN })).toEqual([undefined, 75, 4]);
  expect(request({ method: 'Focus', focusParticipantPercentage: 95 })).toEqual(['a', 90, 4]);
  expect(request({ method: 'Focus', focusParticipantPercentage: 5, gap: 0 })).toEqual(['a', 10, 0]);
  expect(request({ method: 'FocusExperimental', focusParticipantPercentage: 95 })).toEqual([
    undefined,
    95,
    4,
  ]);
});

it.each<[Partial<VideoLayoutRequest>, boolean]>([
  [{ participantIds: ['b', 'a'], scrollbarWidth: 9, preferredAspectRatio: '4:3' }, true],
  [{ participantIds: ['a', 'c'] }, false],
  [{ participantIds: ['a'] }, false],
  [{ availableWidth: 101 }, false],
  [{ focusParticipantId: 'b' }, false],
])('a request with %j is the same: %s', (change, expected) => {
  const size = { availableWidth: 100, availableHeight: 100 };
  const request = videoLayoutRequest({ ...size, participantIds: ['a', 'b'] });
  expect(isSameRequest(request, videoLayoutRequest({ ...request, ...change }))).toBe(expected);
});

it.each<[VideoLayoutMethod, number, number, number | undefined]>([
  ['Grid', 600, 10, undefined],
  ['Focus', 600, 0, undefined],
  ['Focus', 600, 10, 1],
  ['Focus', 597, 10, undefined],
  ['Focus', 1000, 10, undefined],
  ['FocusParticipantsBottom', 700, 10, 1],
  ['FocusParticipantsTop', 700, 10, undefined],
  ['FocusParticipantsTop', 500, -10, 1],
])('%s: a separator at %i, moved by %i, changes the focus by %s', (method, at, by, expected) => {
  const area = { x: 100, y: 100, width: 1000, height: 1000 };
  const pointer = { x: at, y: at, movementX: by, movementY: by };
  expect(videoLayouts[method].moveSeparator(pointer, area, 4)).toBe(expected);
});

it('places a picture of the strip on the page', () => {
  const rect = { x: 1, y: 2, width: 3, height: 4 };
  expect(tileStyle(rect, { x: 10, y: 20, width: 0, height: 0 })).toEqual({
    left: '11px',
    top: '22px',
    width: '3px',
    height: '4px',
  });
  expect(tileStyle(undefined)).toEqual({});
});
