import { expect, it } from 'vitest';
import { whitenBackground } from './prepare-image';

const grey = (...values: number[]) =>
  new Uint8ClampedArray(values.flatMap((value) => [value, value, value, 128]));

it.each([
  ['what is as bright as the card', [100, 120, 100, 80], [255, 255, 255, 255]],
  ['nothing that is darker or brighter', [79, 121, 100, 0], [79, 121, 255, 0]],
  ['nothing in a picture without a middle', [100, 100], [100, 100]],
])('whitens %s', (_, before, after) => {
  const bytes = grey(...before);
  whitenBackground(bytes);
  expect(bytes).toEqual(grey(...after));
});
