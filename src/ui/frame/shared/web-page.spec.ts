import { expect, it } from 'vitest';
import { isOurs, linkOfOthers } from './web-page';

const server = 'https://phone.example/';

it.each([
  [`${server}v2/api/data/documentImage.dat?documentId=10`, true],
  [`${server}v2/api/data/documentImage.dat?documentId=10#1`, true],
  ['http://phone.example/v2/api/data/documentImage.dat?documentId=10', true],
  [new URL('/v2/api/data/documentImage.dat?documentId=10', location.href).href, true],
  ['https://phone.example.org/plan.html', false],
  ['mailto:anna@phone.example', false],
])('a file that somebody links to runs nothing where its reader is logged in: %s', (url, isFetched) => {
  const parameters = URL.parse(linkOfOthers(url, server))?.searchParams;
  expect(parameters?.get('download')).toBe(isFetched ? 'true' : null);
});

it.each([
  [`${server}v2/api/data/documentImage.dat`, true],
  [location.href, true],
  ['https://phone.example:8443/', false],
  ['blob:null/1', false],
  [undefined, false],
])('what is at home where the user is logged in may be shown at once: %s', (url, expected) => {
  expect(isOurs(url, server)).toBe(expected);
});
