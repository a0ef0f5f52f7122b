import { expect, it } from 'vitest';
import { placeBeside, roomBelow } from './menu-room';

const box = (left: number, top: number, width: number, height: number) => ({
  left,
  top,
  right: left + width,
  bottom: top + height,
});
const [phone, laptop] = [box(0, 0, 390, 844), box(0, 0, 1366, 650)];
const [large, line] = [box(16, 96, 358, 260), box(16, 616, 358, 76)];
const column = [box(1094, 112, 264, 308), box(1094, 566, 264, 76)];

it.each([
  ['stays where it covers nobody', box(180, 400, 200, 200), phone, [large, line], box(180, 400, 200, 200)],
  ['goes below who calls', box(180, 200, 200, 300), phone, [large], box(180, 364, 200, 300)],
  ['scrolls between two who call', box(180, 200, 200, 400), phone, [large, line], box(180, 364, 200, 244)],
  ['goes beside the column of calls', box(1000, 80, 210, 300), laptop, column, box(876, 80, 210, 300)],
])('a menu %s', (_, menu, all, calls, place) => {
  expect(placeBeside(menu, all, calls)).toEqual(place);
});

it.each([
  ['as a whole where nobody calls', box(180, 100, 200, 500), [line], 500],
  ['down to who calls', box(180, 100, 200, 700), [line], 508],
  ['nowhere below who calls', box(180, 100, 200, 400), [large], -12],
])('an open menu is seen %s', (_, menu, calls, room) => {
  expect(roomBelow(menu, phone, calls)).toBe(room);
});
