import { expect, it } from 'vitest';
import { FrameRateCounter } from './frame-rate-counter';

it.each([
  [10, 50, { fps: 10, delay: 50 }],
  [200, 5, { fps: 120, delay: 5 }],
  [20, 100, { fps: 11, delay: 100 }],
])('counts %i pictures, each after %i ms', (pictures, msecs, expected) => {
  const counter = new FrameRateCounter();
  for (let i = 0; i < pictures; i++) counter.step(i * msecs);
  expect(counter).toMatchObject(expected);
});
