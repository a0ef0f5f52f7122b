import { expect, it } from 'vitest';
import { nameValidators } from './translated-name';

it.each([
  [undefined, false],
  [new Map([['de', ' ']]), false],
  [
    new Map([
      ['de', ''],
      ['en', 'New customer'],
    ]),
    true,
  ],
])('a name in one language is enough: %s', (texts, isEnough) => {
  expect(!nameValidators.name(texts, {}, 'name')).toBe(isEnough);
});
