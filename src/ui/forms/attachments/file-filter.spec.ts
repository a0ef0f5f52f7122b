import { expect, it } from 'vitest';
import { FileFilter } from './file-filter';

it.each([
  ['Photo.JPG', 'image/jpeg', 'image/*', true],
  ['Photo.JPG', '', 'image/*, .jpg', true],
  ['notes.txt', 'text/plain', 'image/*, .pdf', false],
  ['notes.txt', 'text/plain', '.pdf,', false],
  ['notes.txt', 'text/plain', ' ', true],
  ['notes.txt', 'text/plain', undefined, true],
])('%s of type "%s" fits "%s": %s', (name, type, filter, fits) => {
  expect(FileFilter.isFileFilterMatch({ name, type }, filter)).toBe(fits);
});

it('no file fits nothing', () => {
  expect(FileFilter.isFileFilterMatch(undefined, '')).toBe(false);
});

it('divides a filter into types and endings, each once', () => {
  expect(FileFilter.toDocumentFilter('image/png, .pdf, image/png')).toEqual({
    mimeTypes: ['image/png'],
    extensions: ['.pdf'],
  });
  expect(FileFilter.toDocumentFilter('')).toEqual({});
});
