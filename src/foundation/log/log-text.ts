import type { LogLevel } from '../contract/logging';
import { StringBuilder } from './string-builder';

export interface LogTextOptions {
  readonly stack?: boolean;
  readonly allowNewline?: boolean;
  readonly trim?: boolean;
  readonly charLimit?: number;
}

export interface LogLineOptions extends LogTextOptions {
  /** Writes the error into the message as well. */
  readonly appendError?: boolean;
}

const CHAR_LIMIT = 65536;
const MAX_DEPTH = 6;

/** Any value as a short text for a log line; nothing for a missing value. */
export function logStringify(value: unknown, options: LogTextOptions = {}): string | undefined {
  if (value === undefined) return undefined;
  const builder = new StringBuilder();
  if (typeof value === 'object' && value !== null) logStringifyToBuilder(builder, value, options);
  else builder.pushLimited(options.charLimit ?? CHAR_LIMIT, scalarText(value, options.trim));
  return builder.toString();
}

export function logStringifyToBuilder(
  builder: StringBuilder,
  value: object,
  options: LogTextOptions = {},
): void {
  for (const piece of pieces(value, options, [])) {
    const text = options.allowNewline ? piece : piece.replace(/\s*\n\s*/g, ' ');
    if (!builder.pushLimited(options.charLimit ?? CHAR_LIMIT, text)) return;
  }
}

function scalarText(value: unknown, trim?: boolean): string {
  if (typeof value === 'function') return 'function(){...}';
  return trim ? String(value).trim() : String(value);
}

/** Step by step, so that a huge value costs no more than what is written of it. */
function* pieces(value: unknown, options: LogTextOptions, above: readonly object[]): Generator<string> {
  if (typeof value === 'string') yield JSON.stringify(value);
  else if (typeof value !== 'object' || value === null) yield scalarText(value);
  else if (above.includes(value) || above.length > MAX_DEPTH) yield '…';
  else if (value instanceof Error) yield* errorPieces(value, options, above);
  else if (value instanceof Date) yield Number.isNaN(value.getTime()) ? 'Invalid Date' : value.toISOString();
  else if (ArrayBuffer.isView(value)) yield `${value.constructor.name}(${value.byteLength})`;
  else if (Array.isArray(value) || value instanceof Set) {
    yield* list('[', ']', value, (item) => pieces(item, options, [...above, value]));
  } else if (value instanceof Map) {
    yield* fields(value, options, [...above, value]);
  } else if (describesItself(value)) yield String(value);
  else yield* fields(Object.entries(value), options, [...above, value]);
}

/** A class decides with its `toString` what of it may go into a log. */
function describesItself(value: object): boolean {
  return typeof value.toString === 'function' && value.toString !== Object.prototype.toString;
}

function* errorPieces(error: Error, options: LogTextOptions, above: readonly object[]): Generator<string> {
  const text = String(error);
  const { stack, cause } = error;
  if (!options.stack || !stack) yield text;
  else yield stack.includes(text) ? stack : `${text}\n${stack}`;
  if (cause === undefined) return;
  yield '\ncaused by ';
  yield* pieces(cause, options, [...above, error]);
}

function fields(
  entries: Iterable<readonly [unknown, unknown]>,
  options: LogTextOptions,
  above: readonly object[],
): Generator<string> {
  const shown = [...entries].filter(([, value]) => value !== undefined && typeof value !== 'function');
  return list('{', '}', shown, function* ([name, value]) {
    yield `${typeof name === 'object' ? logStringify(name) : String(name)}: `;
    yield* pieces(value, options, above);
  });
}

function* list<T>(
  open: string,
  close: string,
  items: Iterable<T>,
  show: (item: T) => Iterable<string>,
): Generator<string> {
  yield open;
  let separator = '';
  for (const item of items) {
    yield separator;
    yield* show(item);
    separator = ', ';
  }
  yield close;
}

/** A function in front makes the text only now, when the line is really written. */
export function resolveLogParams(args: readonly unknown[]): readonly unknown[] {
  const [first, ...rest] = args;
  if (typeof first !== 'function') return args;
  const made: unknown = first();
  return Array.isArray(made) ? [...made, ...rest] : [made, ...rest];
}

/** For whoever keeps lines instead of printing them. */
export function createLogLine(level: LogLevel, ...args: readonly unknown[]) {
  const [msg, ...rest] = resolveLogParams(args);
  return args.length ? { level, msg, args: rest } : undefined;
}

export interface LogText {
  readonly message: string;
  readonly error?: unknown;
}

/** Never fails, as a log line must not break what it tells about. */
export function logParamsToString(options: LogLineOptions, ...args: readonly unknown[]): LogText | undefined {
  try {
    const params = resolveLogParams(args);
    return params.length ? joinParams(options, params) : undefined;
  } catch (error) {
    return { message: 'Log parse error', error };
  }
}

function joinParams(options: LogLineOptions, params: readonly unknown[]): LogText {
  let message = '';
  let error: unknown;
  for (const value of params) {
    const held = error !== undefined;
    const rejection = (value as { rejection?: unknown } | null | undefined)?.rejection;
    if (value instanceof Error) error = value;
    else if (rejection instanceof Error) error = rejection;
    // The error travels beside the message and is written once, unless something would get lost.
    if (value instanceof Error && !held && !options.appendError && message) continue;
    const text = logStringify(value, options);
    if (text) message = message ? `${message} ${text}` : text;
  }
  return { message, error };
}

/** Local time; the day stands in the log store's own time stamp. */
export function formatDate(time: Date = new Date()): string {
  const two = (value: number) => String(value).padStart(2, '0');
  const msecs = String(time.getMilliseconds()).padStart(3, '0');
  return `${two(time.getHours())}:${two(time.getMinutes())}:${two(time.getSeconds())}.${msecs}`;
}

/** For logs that are kept, as programs and pages run for weeks. */
export function formatTimestamp(time: Date = new Date()): string {
  const two = (value: number) => String(value).padStart(2, '0');
  return `${time.getFullYear()}-${two(time.getMonth() + 1)}-${two(time.getDate())} ${formatDate(time)}`;
}

/** Log arguments that show the place where the text stops being JSON. */
export function prettifyJsonParseError(text: string, error: unknown): unknown[] {
  try {
    const position = /JSON at position (\d+)/.exec(String((error as Error).message))?.[1];
    if (position === undefined) return [`Failed to parse JSON from string\n${text}`, error];
    const around = text.slice(Math.max(Number(position) - 1000, 0), Number(position) + 1000);
    return [`Failed to parse JSON from string\n [...] ${around} [...]`];
  } catch (failure) {
    return ['Failed to analyse JSON parsing error', failure];
  }
}
