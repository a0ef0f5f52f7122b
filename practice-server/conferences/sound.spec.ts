/*
 * Checks mixing and loudness with sine waves of known height, sent through encoding and decoding.
 */
import { expect, it } from 'vitest';
import { decodeSound, levelOf, mix, packetLength, silence } from './sound';

/**
 * 160 samples cover about six periods, so the highest sample comes close to `height`.
 */
const wave = (height: number) =>
  Int16Array.from({ length: packetLength }, (_, i) => Math.round(height * Math.sin(i / 4)));
const hear = (...voices: readonly (readonly [height: number, gain: number])[]) =>
  decodeSound(mix(voices.map(([height, gain]) => ({ sound: wave(height), gain }))));

it.each([
  ['one voice', [[8000, 1]], 8000],
  [
    'two at once',
    [
      [8000, 1],
      [4000, 1],
    ],
    12_000,
  ],
  [
    'one that is turned down',
    [
      [8000, 0.5],
      [4000, 0],
    ],
    4000,
  ],
  [
    'more than a line can carry',
    [
      [30_000, 1],
      [30_000, 1],
    ],
    32_000,
  ],
  ['nobody', [], 0],
] as const)('a packet holds %s', (_, voices, height) => {
  // A ratio, because the logarithmic scale is coarser for loud samples; 0.05 either way is
  // accepted.
  expect(Math.max(...hear(...voices)) / (height || 1)).toBeCloseTo(height ? 1 : 0, 1);
});

it('tells how loud somebody is', () => {
  // A sine has half the power of a constant tone, hence 3 dB near full height. A tenth of the
  // height adds 20.
  expect([32_000, 3200, 0].map((height) => levelOf(wave(height)))).toEqual([3, 23, silence]);
});
