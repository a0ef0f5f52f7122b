import { expect, it } from 'vitest';
import { fit, unmoved } from './picture';

it.each([
  ['a small one keeps its size', 100, 50, unmoved, { side: 100, x: 0, y: 25, width: 100, height: 50 }],
  ['a large one shrinks', 4000, 3000, unmoved, { side: 1024, x: 0, y: 128, width: 1024, height: 768 }],
  [
    'enlarged, it grows around its middle',
    100,
    100,
    { zoom: 2, x: 10, y: 0 },
    { side: 100, x: -40, y: -50, width: 200, height: 200 },
  ],
])('%s', (_, width, height, fitting, drawing) => {
  expect(fit(width, height, fitting)).toEqual(drawing);
});
