// @vitest-environment node
import { expect, it } from 'vitest';
import { asDownload, fileAddress } from './file-address';

it.each([
  ['image/png', false],
  ['audio/ogg; codecs=opus', false],
  ['video/mp4', false],
  [' Application/PDF', false],
  ['text/plain;charset=utf-8', false],
  ['text/html', true],
  ['text/plain;a,text/html', true],
  ['application/pdf;,text/html', true],
  ['image/png, text/html', true],
  ['image/shapes+xml', true],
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

it.each(['?id=7', '?id=7#1', '?id=7&download=false', '?download=false&id=7&download=true#?download=true'])(
  'whatever is written behind an address, its file is fetched: %s',
  (given) => {
    const { hash, searchParams } = new URL(asDownload(`https://phone.example/files/a${given}`));
    expect([hash, searchParams.get('id'), ...searchParams.getAll('download')]).toEqual(['', '7', 'true']);
  },
);
