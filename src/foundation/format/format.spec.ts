import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest';
import { DateHelper } from '../contract/dates';
import { TranslateHelper } from '../i18n/locale';
import { LruCache } from '../lru-cache';
import { TextMeasure } from '../text-measure';
import { IdGenerator, uuidWithCryptoRandomValues } from './ids';
import { NumberFormatHelper } from './numbers';
import { shownName } from './shown-name';
import { StatsLoggingHelper, TickStatsRing } from './timing-stats';
import { SemVerHelper } from './versions';

beforeEach(() => {
  vi.useFakeTimers({ now: new Date(2026, 0, 5, 7, 8, 9) });
  TranslateHelper.globalLanguage = 'de';
});
afterEach(() => void vi.useRealTimers());

it.each([
  ['rechnung\u202Efdp.exe', 'rechnungfdp.exe'],
  ['\u2067Lena\u2069 Hartmann\u202E', 'Lena Hartmann'],
  ['שלום 👩‍🔧', 'שלום 👩‍🔧'],
  [`Le${'\u0301'.repeat(40)}na`, 'Le\u0301\u0301\u0301na'],
  ['\u200B \u3164\u2800\u202E', ''],
  [undefined, ''],
])('a name shows what it is: %j as %j', (name, shown) => {
  expect(shownName(name)).toBe(shown);
});

describe('numbers', () => {
  it.each<[string | null, number, string | undefined, number | null]>([
    ['1.234,56', 2, undefined, 1234.56],
    ['1,5', 0, undefined, 1],
    ['-1,5', 0, undefined, -1],
    ['1,005', 2, undefined, 1],
    ['1,2,3', 2, undefined, null],
    ['-0', 0, undefined, 0],
    [' ', 0, undefined, null],
    [null, 0, undefined, null],
    ['12 abc', 0, undefined, null],
    ['0x10', 0, undefined, null],
    ['1,234.5', 1, 'en-GB', 1234.5],
  ])('%j with %i digits (%s) reads as %j', (text, digits, locale, expected) => {
    expect(NumberFormatHelper.parse(text, digits, locale)).toBe(expected);
  });

  it('are written in the language in use', () => {
    const { format, getNumberOfFractionDigits } = NumberFormatHelper;
    expect([
      format(1234.5),
      format(1234.5, undefined, 'en-GB'),
      format(Number.NaN),
      format(1, { style: 'x' as never }),
    ]).toEqual(['1.234,5', '1,234.5', '', '']);
    expect([1.25, 3, Number.NaN].map((value) => getNumberOfFractionDigits(value))).toEqual([2, 0, -1]);
  });

  it.each<[unknown, boolean]>([
    ['-1.234,5', false],
    [1e21, false],
    ['1 000', true],
    ['', true],
    [undefined, true],
    [Number.NaN, true],
  ])('%j has characters of other kinds: %j', (value, expected) => {
    expect(NumberFormatHelper.containsNonNumberCharacters(value)).toBe(expected);
  });

  const infinite = Number.POSITIVE_INFINITY;
  it.each<[number, number | undefined, number | undefined, number]>([
    [5, 0, 3, 3],
    [-5, 0, 3, 0],
    [Number.NaN, 1, undefined, 1],
    [Number.NaN, undefined, undefined, 0],
    [-infinite, undefined, 3, -infinite],
    [-infinite, 1, 3, 1],
    [infinite, 1, undefined, infinite],
    [infinite, 1, 3, 3],
    [5, Number.NaN, infinite, 5],
  ])('%d between %d and %d is %d', (value, min, max, expected) => {
    expect(NumberFormatHelper.clamp(value, min, max)).toBe(expected);
  });
});

describe('dates', () => {
  const time = new Date(2026, 2, 4, 5, 6, 7);

  it('are written in the language in use, and in another zone', () => {
    const looks = () => [
      DateHelper.formatDate(time),
      DateHelper.formatTime(time.getTime(), 'Long'),
      DateHelper.format(time, 'dddd, D. MMMM'),
      DateHelper.formatDateTime(Date.UTC(2026, 0, 1), 'Long', 'Asia/Tokyo'),
      DateHelper.formatDate(undefined),
    ];
    expect(looks()).toEqual(['04.03.26', '05:06:07', 'Mittwoch, 4. März', '01.01.2026 09:00:00', '']);
    TranslateHelper.globalLanguage = 'en';
    expect(looks()).toEqual(['04/03/26', '05:06:07', 'Wednesday, 4. March', '01/01/2026 09:00:00', '']);
  });

  it.each<[string, boolean, boolean, Date | undefined]>([
    ['4.3.2026', true, false, new Date(2026, 2, 4)],
    ['04.3.26', true, false, new Date(2026, 2, 4)],
    ['2026-03-04', true, false, new Date(2026, 2, 4)],
    ['31.02.2026', true, false, undefined],
    ['4/3/2026', true, false, undefined],
    ['4.3.2026 5:06', true, true, new Date(2026, 2, 4, 5, 6)],
    ['tomorrow', true, true, undefined],
  ])('%s is read (date %j, time %j) as %s', (text, date, hasTime, expected) => {
    const parts = DateHelper.getDateTimeLocaleFormat(date, hasTime)!;
    expect(DateHelper.parseDateTime(text, parts)).toEqual(expected);
  });

  it('are read in another zone', () => {
    const parts = DateHelper.getDateTimeLocaleFormat(true, true)!;
    const read = DateHelper.parseDateTime('01.01.2026 09:00', parts, 'Asia/Tokyo');
    expect(read?.toISOString()).toBe('2026-01-01T00:00:00.000Z');
  });

  it.each([
    [undefined, 'unknown'],
    [' ', 'unknown'],
    ['1234_local_build', '1234 local build'],
    ['0123456789ab_Wed_Mar_4_05:06:07_2026_+0000', '0123456789ab Wed Mar 4 05:06:07 2026 +0000'],
    ['0123456789ab_thirty_characters_without_date', '0123456789ab thirty characters without date'],
  ])('of the revision %j show as %j', (revision, expected) => {
    expect(DateHelper.formatRevision(revision, 'unknown')).toBe(expected);
  });

  it('of a revision show in the time of this place', () => {
    const shown = DateHelper.formatRevision(' 0123456789ab_Sat_Mar_14_12:06:07_2026_+0000 ', 'unknown');
    expect(shown).toMatch(/^0123456789ab 14\.03\.2026 \d\d:\d\d$/);
  });

  it('tell how many whole years have passed', () => {
    expect([new Date(2020, 0, 6), new Date(2020, 0, 5), undefined].map(DateHelper.getYearsSince)).toEqual([
      5, 6, 0,
    ]);
  });
});

describe('ids', () => {
  it('rise, also within a millisecond', () => {
    const first = IdGenerator.createId();
    expect([first, IdGenerator.createId()]).toEqual([Date.now(), Date.now() + 1]);
  });

  it('can be random without the platform making them', () => {
    expect(uuidWithCryptoRandomValues(new Uint8Array(16).fill(0xff))).toBe(
      'ffffffff-ffff-4fff-bfff-ffffffffffff',
    );
    const random = { getRandomValues: crypto.getRandomValues.bind(crypto) };
    expect(IdGenerator.createUuid(random)).toMatch(/^[\da-f]{8}(-[\da-f]{4}){3}-[\da-f]{12}$/);
  });
});

it.each([
  ['1.10', '1.9', true, true],
  ['1.2', '1.2.0', false, false],
  ['2.0', '2.0', false, true],
  ['2.0', undefined, undefined, undefined],
])('version %s against %s: greater %j, not less %j', (a, b, greater, notLess) => {
  expect([SemVerHelper.isGreaterThan(a, b), SemVerHelper.isGreaterOrEqual(a, b)]).toEqual([greater, notLess]);
});

it('reports how long calls take, and warns about long ones', async () => {
  const warnings: string[] = [];
  const stats = new StatsLoggingHelper('Calls', 15, (text) => warnings.push(text));
  const take = (msecs: number) => () => void vi.advanceTimersByTime(msecs);
  stats.wrapActionReturn('dial', take(10));
  const slow = async () => take(20)();
  await stats.wrapPromise('dial', slow);
  await expect(stats.wrapPromise('hold', take(0) as never)).rejects.toThrow(
    'did not return a promise for hold',
  );
  expect(() => stats.wrapActionReturn('x', () => JSON.parse('{'))).toThrow(SyntaxError);
  expect(stats.report().split('\n')).toEqual([
    'Calls',
    'dial count:      2 max:    20 avg:    15 dev:     5',
    'hold count:      1 max:     0 avg:     0 dev:     0',
    'x... count:      1 max:     0 avg:     0 dev:     0',
  ]);
  expect(warnings).toEqual(['dial registered long duration of 20ms']);
  expect(stats.countMap()).toEqual(
    new Map([
      ['dial', 2],
      ['hold', 1],
      ['x', 1],
    ]),
  );
});

it('sums up the latest ticks', () => {
  const ring = new TickStatsRing(() => 7);
  expect([ring.average, ring.max]).toEqual([{ tickCount: 0, msPerTick: 0, timestamp: 7 }, undefined]);
  for (let i = 0; i < 31; i++) ring.add(i === 0 ? 100 : 1, i === 5 ? 2.345 : 1);
  expect(ring.average).toEqual({ tickCount: 1, msPerTick: 1.04, timestamp: 7 });
  expect(ring.max).toEqual({ tickCount: 1, msPerTick: 2.35, timestamp: 7 });
});

describe('a cache', () => {
  it('drops what was used longest ago', () => {
    const cache = new LruCache<string, number | undefined>(2);
    cache.set('a', undefined);
    cache.set('b', 2);
    expect([cache.get('a'), cache.has('a')]).toEqual([undefined, true]);
    cache.set('c', 3);
    expect([cache.has('b'), cache.values()]).toEqual([false, [undefined, 3]]);
  });

  it('ends what is too old, even when nobody asks', () => {
    const cache = new LruCache<string, number>(2, 1000);
    const ended: number[] = [];
    cache.onDelete.on(({ content }) => ended.push(content));
    cache.set('a', 1);
    vi.advanceTimersByTime(600);
    cache.set('a', 1);
    cache.set('b', 2);
    vi.advanceTimersByTime(600);
    expect([cache.get('a'), ended]).toEqual([1, []]);
    vi.advanceTimersByTime(400);
    expect(ended.sort()).toEqual([1, 2]);
  });
});

it('measures the same text once for each font', () => {
  const measure = vi.fn((text: string) => text.length * 5.1);
  const widthOf = (text: string, size: number) =>
    TextMeasure.getLengthOfTextInPixel(text, size, 'Test', 'normal', measure);
  expect([widthOf('', 14), widthOf('abc', 14), widthOf('abc', 14), widthOf('abc', 20)]).toEqual([
    0, 16, 16, 16,
  ]);
  expect(measure.mock.calls).toEqual([
    ['abc', 'normal 14px Test'],
    ['abc', 'normal 20px Test'],
  ]);
});
