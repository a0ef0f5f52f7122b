import { expect, it } from 'vitest';
import type { ChatTimelineEntry } from '../entries/chat-entries';
import type { TimelineEntry } from '../entries/entry';
import { createContainers } from '../service/containers';
import { at, message, messageWithFile } from '../testing';
import { CollapsedDays } from '../view/collapsed-days';
import { ReadTracker } from '../view/read-tracker';
import { keepRows } from './kept-rows';
import { anchorAt, Offsets, positionOf } from './offsets';
import { createRows } from './rows';

it('rows of a long list are found by their place, also after some have grown', () => {
  const keys = Array.from({ length: 1000 }, (_, index) => `row ${index}`);
  const offsets = new Offsets(keys, () => 10);
  offsets.setHeight('row 3', 110);
  offsets.setHeight('row 700', 60);
  expect([3, 4, 700, 701, 1000].map((index) => offsets.top(index))).toEqual([30, 140, 7100, 7160, 10_150]);
  expect(offsets.total).toBe(10_150);
  const found = [-5, 0, 139, 140, 7159, 7160, 99_999].map((position) => offsets.indexAt(position));
  expect(found).toEqual([0, 0, 3, 4, 700, 701, 999]);
});

it('what is being read keeps its place while rows around it change', () => {
  const before = new Offsets(['b', 'c', 'd'], () => 50);
  const anchor = anchorAt(before, 70)!;
  expect(anchor).toEqual({ key: 'c', offset: 20 });
  const after = new Offsets(['a', 'b', 'c', 'd'], (index) => [300, 80, 50, 50][index]!);
  expect(positionOf(after, anchor)).toBe(400);
  expect(positionOf(new Offsets(['a'], () => 10), anchor)).toBeUndefined();
});

it('rows at which somebody aims neither move nor go', () => {
  const keysOf = (growsAt: 'start' | 'end', before: string, now: string) => {
    const rows = (keys: string) => [...keys].map((key) => ({ key }));
    return keepRows(rows(before), rows(now), growsAt)
      .map(({ key }) => key)
      .join('');
  };
  // Scrolling makes up for what comes in above; nobody can scroll up from the top.
  expect(keysOf('end', 'bcde', 'abxce+')).toBe('abxcde+');
  expect(keysOf('start', 'dcba', 'ed+ba-')).toBe('dcba-');
  expect(keysOf('start', 'dcba', 'xyz')).toBe('xyz');
});

it('rows stand in both directions, with one mark above what is new', () => {
  const days = createContainers([
    message('old', at(0)),
    message('new', at(1)),
    message('newer', at(2)),
    message('next day', at(0, 6)),
  ]);
  const outline = (options: Parameters<typeof createRows>[1]) =>
    createRows(days, options).map((row) =>
      row.kind === 'entry' ? `${row.first ? '*' : ''}${row.key}` : row.kind,
    );
  expect(outline({ newSince: at(0), haveMore: true })).toEqual([
    'day',
    '*#cold',
    'unread',
    '*#cnew',
    '#cnewer',
    'day',
    '*#cnext day',
  ]);
  const isOwn = ({ content }: ChatTimelineEntry) => content.stableId === 'new';
  expect(outline({ newSince: at(0), isOwn }).indexOf('unread')).toBe(3);
  // Further up there may be more that is new.
  expect(outline({ newSince: 0, haveMore: true })).not.toContain('unread');
  expect(outline({ newSince: 0 }).indexOf('unread')).toBe(1);
  expect(outline({ reverse: true })).toEqual(['day', '*#cnext day', 'day', '*#cold', '#cnew', '#cnewer']);
});

it('a message that is only a file has no line beside that', () => {
  const rows = createRows(createContainers([...messageWithFile('plan', at(0)), message('text', at(1))]));
  expect(rows.map((row) => row.kind === 'entry' && [row.key, row.first])).toEqual([
    false,
    ['#dplani0', true],
    ['#ctext', false],
  ]);
});

it('counts as read what stayed in view long enough', () => {
  const tracker = new ReadTracker({ call: 2000, other: 1000 });
  const [call, text] = [
    { key: 'call', isCall: true },
    { key: 'text', isCall: false },
  ];
  expect(tracker.look([call, text], 0)).toEqual({ read: [], next: 1000 });
  expect(tracker.look([call, text], 1000)).toEqual({ read: [text], next: 2000 });
  tracker.look([text], 1500);
  expect(tracker.look([call, text], 2000)).toEqual({ read: [text], next: 4000 });
});

it('puts a day away until something comes to it', () => {
  const days = new CollapsedDays();
  const keysOf = (...entries: TimelineEntry[]) =>
    createRows(createContainers(entries), { isCollapsed: days.has }).map(({ kind, key }) =>
      kind === 'day' ? kind : key,
    );
  const [old, later, today] = [message('old', at(0)), message('later', at(1)), message('today', at(0, 6))];
  days.toggle(createContainers([old])[0]!);
  expect(keysOf(old, today)).toEqual(['day', 'day', '#ctoday']);
  expect(keysOf(old, later, today)).toEqual(['day', '#cold', '#clater', 'day', '#ctoday']);
});
