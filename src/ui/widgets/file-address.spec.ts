// @vitest-environment node
import { expect, it } from 'vitest';
import { fileAddress } from './file-address';

it.each([
  ['image/png', false],
  ['audio/ogg; codecs=opus', false],
  ['video/mp4', false],
  [' Application/PDF', false],
  ['text/plain;charset=utf-8', false],
  ['text/html', true],
  ['image/svg+xml', true],
  ['IMAGE/SVG+XML', true],
  ['application/xhtml+xml', true],
  ['text/plainly-not', true],
  ['', true],
  [undefined, true],
])('a file of the kind %j is fetched, not opened in place: %s', (mimeType, isFetched) => {
  const url = 'https://phone.example/files/a?id=7';
  expect(fileAddress(url, mimeType)).toBe(isFetched ? `${url}&download=true` : url);
  expect(fileAddress(`${url}&download=true`, mimeType)).toBe(`${url}&download=true`);
});
