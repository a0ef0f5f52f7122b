import { describe, expect, it } from 'vitest';
import { loudness } from '../media/audio-level';
import { type Meter, nextMeter, restingMeter } from './meter';

const after = (count: number, from: Meter) =>
  Array.from({ length: count }).reduce<Meter>((meter) => nextMeter(meter, 0), from);

describe('the level meter', () => {
  it('shows four segments for the first moment of the loudest sound there is', () => {
    const samples = Uint8Array.from({ length: 2048 }, (_, i) => (i % 2 ? 255 : 0));
    expect(loudness(samples)).toBeCloseTo(0.999, 3);
    expect(nextMeter(restingMeter, 0.3 * loudness(samples)).level).toBe(4);
  });

  it.each([
    ['hardly audible', -0.2, { level: -3, peak: 2 }],
    ['louder than the peak', 0.5, { level: 7, peak: 7 }],
    ['louder than the scale', 1.4, { level: 21, peak: 15 }],
    ['unknown', Number.NaN, { level: 0, peak: 2 }],
  ])('a sound that is %s', (_, sound, expected) => {
    expect(nextMeter({ level: 2, peak: 2, steps: 7 }, sound)).toMatchObject(expected);
  });

  it('keeps the peak for a hundred steps, then lets it sink', () => {
    const loud = nextMeter(restingMeter, 0.2);
    expect([99, 100, 199, 200, 300, 400].map((steps) => after(steps, loud).peak)).toEqual([3, 2, 2, 1, 0, 0]);
  });
});
