import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest';
import { addCustomIpcErrorToJson } from '../contract/errors';
import type { LogLevel } from '../contract/logging';
import { BoundedBuffer, SimpleRingBuffer } from './buffers';
import { interceptConsoleMethods } from './console-interception';
import { formatDate, logParamsToString, logStringify, prettifyJsonParseError } from './log-text';
import { CategoryLogger, type LogAppender } from './logger';
import { StringBuilder } from './string-builder';

const broken = new Error('broken');

describe('the text of a value', () => {
  const loop: Record<string, unknown> = { a: 1 };
  loop.self = loop;

  it.each<[unknown, string | undefined]>([
    [undefined, undefined],
    [null, 'null'],
    [12n, '12'],
    [Symbol('x'), 'Symbol(x)'],
    [() => 1, 'function(){...}'],
    [' a\nb ', ' a\nb '],
    [{ a: 'x\ny', b: [1, null], c: undefined, d: () => 1 }, '{a: "x\\ny", b: [1, null]}'],
    [new Map<unknown, unknown>([['x', new Set([1])]]), '{x: [1]}'],
    [new Uint8Array(5), 'Uint8Array(5)'],
    [
      { at: new Date(0), by: new URL('http://localhost/') },
      '{at: 1970-01-01T00:00:00.000Z, by: http://localhost/}',
    ],
    [new TypeError('no\nuse', { cause: broken }), 'TypeError: no use caused by Error: broken'],
    [loop, '{a: 1, self: …}'],
  ])('%o: %s', (value, expected) => {
    expect(logStringify(value)).toBe(expected);
  });

  it('is cut at its limit', () => {
    expect(logStringify('x'.repeat(65537))).toBe(`${'x'.repeat(65533)}...`);
    expect(logStringify([...'abcdef'], { charLimit: 12 })).toBe('["a", "b"...');
    expect(logStringify('  x  ', { trim: true })).toBe('x');
  });

  it('shows where an error comes from when asked to', () => {
    const lines = logStringify(broken, { stack: true, allowNewline: true })!.split('\n');
    expect(lines[0]).toBe('Error: broken');
    expect(lines[1]).toContain('log.spec');
  });
});

it.each<[string, unknown[], { message: string; error?: unknown } | undefined]>([
  ['nothing', [], undefined],
  ['a message and its error', ['Failed', broken], { message: 'Failed', error: broken }],
  ['an error alone', [broken], { message: 'Error: broken', error: broken }],
  ['two errors', ['Failed', new Error('first'), broken], { message: 'Failed Error: broken', error: broken }],
  ['a text made late', [() => ['Failed', 1], 2], { message: 'Failed 1 2', error: undefined }],
  [
    'a text that cannot be made',
    [
      () => {
        throw broken;
      },
    ],
    { message: 'Log parse error', error: broken },
  ],
])('the line for %s', (_case, args, expected) => {
  expect(logParamsToString({}, ...args)).toEqual(expected);
});

it('shows the time and the place of a JSON fault', () => {
  expect(formatDate(new Date(2024, 0, 1, 7, 8, 9, 5))).toBe('07:08:09.005');
  const text = `{"a": ${'1'.repeat(3000)}x}`;
  let failure: unknown;
  try {
    JSON.parse(text);
  } catch (error) {
    failure = error;
  }
  const [line, ...rest] = prettifyJsonParseError(text, failure);
  expect(line).toBe(`Failed to parse JSON from string\n [...] ${'1'.repeat(1000)}x} [...]`);
  expect(rest).toEqual([]);
  expect(prettifyJsonParseError('x', broken)).toEqual(['Failed to parse JSON from string\nx', broken]);
});

it('limits a text that is built of pieces', () => {
  const builder = new StringBuilder();
  expect(builder.pushLimited(10, 'abcdefghijkl', 'more')).toBe(false);
  expect([builder.toString(), builder.length]).toEqual(['abcdefg...', 10]);
});

describe('a logger', () => {
  const lines: string[] = [];
  const appender: LogAppender = {
    factory: (level, category) => (text) => () => void lines.push(`${level} ${category} ${text}`),
  };
  const logAll = (logger: CategoryLogger) => {
    for (const level of 'tdiwefa') logger[level as 't'](level)();
    return lines.splice(0).map((line) => line.split(' ')[0]);
  };

  it.each<[LogLevel, string]>([
    ['Trace', 'Trace Debug Info Warn Error Fatal Assert'],
    ['Debug', 'Trace Debug Info Warn Error Fatal Assert'],
    ['Info', 'Info Warn Error Fatal Assert'],
    ['Fatal', 'Fatal Assert'],
  ])('at the level %s prints %s', (level, expected) => {
    const logger = new CategoryLogger('test');
    expect(logAll(logger)).toEqual([]);
    logger.updateConfig({ level, appender });
    expect(logAll(logger)).toEqual(expected.split(' '));
    expect(logger.traceEnabled).toBe(level === 'Trace');
  });

  class ClientError {
    constructor(readonly type: string) {}
    toString() {
      return this.type;
    }
  }
  addCustomIpcErrorToJson((error) =>
    error instanceof ClientError ? { type: 'ApiClientError', err: error } : undefined,
  );

  it.each<[string, unknown, object | undefined, string]>([
    ['Call', broken, {}, 'Error test Call failed with Error: broken'],
    ['', broken, { logErrorAsWarn: true }, 'Warn test Failed with Error: broken'],
    ['Call', new ClientError('Disconnect'), undefined, 'Warn test Call failed with Disconnect'],
    ['Call', new ClientError('Timeout'), undefined, 'Error test Call failed with Timeout'],
    ['Call', 'busy', undefined, 'Error test Call failed with busy'],
    ['Call', 'busy', { logNonErrorAsWarn: true }, 'Warn test Call failed with busy'],
  ])('logs the reason %s %s, also when it comes later', async (message, reason, options, expected) => {
    const logger = new CategoryLogger('test');
    logger.updateConfig({ level: 'Info', appender });
    logger.reason(message, reason, options)();
    logger.reason(message, Promise.reject(reason), options)();
    await Promise.resolve();
    expect(lines.splice(0)).toEqual([expected, expected]);
  });
});

describe('recent values', () => {
  it('drops the oldest and gives a new listener what is stored', () => {
    const buffer = new SimpleRingBuffer<number>(3);
    buffer.add(1, 2, 3, 4);
    const seen: number[] = [];
    const remove = buffer.addListener((n) => seen.push(n));
    buffer.add(5);
    remove();
    buffer.add(6);
    expect(seen).toEqual([2, 3, 4, 5]);
    expect([...buffer]).toEqual([4, 5, 6]);
    expect([buffer.getLast(2), buffer.getLast(0)]).toEqual([
      [5, 6],
      [4, 5, 6],
    ]);
    expect([buffer.contains(6), buffer.contains(1), buffer.hasListeners()]).toEqual([true, false, false]);
  });

  it('can be limited by size', () => {
    const buffer = new BoundedBuffer<string>(3, 10);
    const seen: string[] = [];
    buffer.addListener((text) => seen.push(text));
    for (const text of ['abcd', 'efgh', 'ijkl']) buffer.add(text.length, text);
    expect(buffer.getAll()).toEqual(['efgh', 'ijkl']);
    buffer.add(11, 'too long');
    expect([buffer.length, seen.at(-1)]).toEqual([0, 'too long']);
    buffer.add(10, 'fits again');
    expect(buffer.length).toBe(1);
  });
});

describe('the console', () => {
  const { info, assert, error } = console;
  const printed: unknown[][] = [];
  beforeEach(() => {
    printed.length = 0;
    console.info = (...args) => void printed.push(args);
    console.assert = (...args) => void printed.push(args);
  });
  afterEach(() => {
    Object.assign(console, { info, assert, error });
    vi.restoreAllMocks();
  });

  it('hands what it prints to a listener, once', () => {
    const lines: unknown[][] = [];
    const intercept = () =>
      interceptConsoleMethods((level) => ({
        interceptFunction: (...args) => lines.push([level, ...args]),
        prefix: 'W1',
        silenceConsoleLog: level === 'Error',
      }));
    intercept();
    intercept();
    console.info('hello', 1);
    console.error('silent');
    console.assert(true, 'fine');
    console.assert(false, 'wrong');
    expect(printed).toEqual([
      ['W1', 'hello', 1],
      [false, 'W1', 'wrong'],
    ]);
    expect(lines).toEqual([
      ['Info', 'W1', 'hello', 1],
      ['Error', 'W1', 'silent'],
      ['Assert', 'W1', 'wrong', new Error('Assertion failed: wrong')],
    ]);
  });
});
