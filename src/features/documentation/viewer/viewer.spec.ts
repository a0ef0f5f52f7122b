import { expect, it } from 'vitest';
import {
  addToHistory,
  canGoBackInHistory,
  canGoForwardInHistory,
  emptyHistory,
  leavePlace,
  moveInHistory,
} from './history';
import { isDocuUrl, parseDocuUrl } from './links';
import { chapterAt, determineChapterPositions, generateHeaderContents, type TocEntry } from './toc';

const heading = (depth: number) => ({ depth, elementId: `chapter_${depth}`, title: `h${depth}` });

const outline = (toc: readonly TocEntry[]): unknown =>
  toc.map(({ title = '-', subChapters }) => (subChapters.length ? [title, outline(subChapters)] : title));

it.each([
  [
    [1, 2, 2, 1],
    [['h1', ['h2', 'h2']], 'h1'],
  ],
  [[2, 3], [['-', [['h2', ['h3']]]]]],
  [[1, 3], [['h1', [['-', ['h3']]]]]],
  [[1, 4, 2], [['h1', [['-', [['-', ['h4']]]], 'h2']]]],
  [[1, 5, 6], ['h1']],
])('headings %j give the chapters %j', (depths, expected) => {
  expect(outline(generateHeaderContents(depths.map(heading)))).toEqual(expected);
});

it('the chapter that is read follows the scrolling', () => {
  const toc = generateHeaderContents([1, 2, 3].map(heading));
  const offsets: Record<string, number> = { chapter_1: 20, chapter_2: 330, chapter_3: 930 };
  const positions = determineChapterPositions(toc, (id) => offsets[id]);
  const read = (top: number, atEnd = false) => chapterAt(positions, top, atEnd)?.title;
  expect([read(0), read(299), read(300), read(400, true)]).toEqual(['h1', 'h1', 'h2', 'h3']);
  expect(
    chapterAt(
      determineChapterPositions(toc.slice(0, 1), () => 200),
      10,
      false,
    ),
  ).toBeUndefined();
});

it('the way back leads to where the reader had left, and forward again', () => {
  let history = addToHistory(emptyHistory, { file: 'calls' });
  expect(canGoBackInHistory(history)).toBe(false);
  history = leavePlace(history, { file: 'calls', latestScrollPosition: 300 });
  history = addToHistory(history, { file: 'rooms', chapterElId: 'chapter_members' });
  history = moveInHistory(history, true);
  expect(history.back).toEqual([{ file: 'calls', latestScrollPosition: 300 }]);
  expect(canGoForwardInHistory(history)).toBe(true);
  expect(moveInHistory(history, false).back.at(-1)).toEqual({
    file: 'rooms',
    chapterElId: 'chapter_members',
  });
});

it.each([
  ['rooms.de.md#Wer dabei ist', { file: 'rooms', chapter: 'wer-dabei-ist' }],
  ['../rooms.en.md', { file: 'rooms', chapter: undefined }],
  ['../dev/plans.de.md', { file: 'dev/plans', chapter: undefined }],
  ['https://a.example/notes.md', undefined],
  ['?app=Docu', undefined],
])('the link %s leads to %o', (url, expected) => {
  expect(isDocuUrl(url) ? parseDocuUrl(url) : undefined).toEqual(expected);
});
