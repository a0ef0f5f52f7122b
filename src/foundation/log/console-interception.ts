import type { LogLevel } from '../contract/logging';

export interface ConsoleInterceptionOptions {
  /** Gets every line, after the console printed it. */
  readonly interceptFunction?: (...args: unknown[]) => void;
  readonly prefix?: unknown;
  /** Hands the intercept function an error as well, whose trace leads to the caller. */
  readonly addExceptionMessage?: string;
  readonly silenceConsoleLog?: boolean;
}

type Method = 'log' | 'trace' | 'debug' | 'info' | 'warn' | 'error' | 'assert';
type Print = (...args: unknown[]) => void;

const levels = {
  log: 'Info',
  trace: 'Trace',
  debug: 'Debug',
  info: 'Info',
  warn: 'Warn',
  error: 'Error',
} as const satisfies Partial<Record<Method, LogLevel>>;

/** The console's own methods, so that a second interception replaces the first. */
const originals: Partial<Record<Method, Print>> = {};
let listensToErrors = false;

/** Lets a window collect what is printed, by us and by libraries. */
export function interceptConsoleMethods(optionsOf: (level: LogLevel) => ConsoleInterceptionOptions): void {
  for (const [name, level] of Object.entries(levels)) {
    interceptOriginalConsole(name as keyof typeof levels, optionsOf(level));
  }
  interceptAssert(optionsOf('Assert'));
  if (!listensToErrors) {
    globalThis.addEventListener?.('error', printErrorEvent);
    globalThis.addEventListener?.('unhandledrejection', printRejection);
  }
  listensToErrors = true;
}

function printErrorEvent(event: Event): void {
  const { message, filename, lineno, colno, error } = event as ErrorEvent;
  // Only means that the rest of a change of size is told with the next frame.
  if (/^ResizeObserver loop/.test(message)) return;
  console.error(`ErrorEvent ${message} at ${filename}:${lineno}:${colno}`, error);
}

function printRejection(event: Event): void {
  console.error('Unhandled rejection', (event as PromiseRejectionEvent).reason);
}

function interceptOriginalConsole(name: keyof typeof levels, options: ConsoleInterceptionOptions): void {
  const prefix = options.prefix === undefined ? [] : [options.prefix];
  const original = originalOf(name);
  const print = options.silenceConsoleLog ? () => {} : original.bind(console, ...prefix);
  const { interceptFunction, addExceptionMessage } = options;
  if (!interceptFunction) {
    console[name] = print;
    return;
  }
  console[name] = (...args) => {
    print(...args);
    const trace = addExceptionMessage ? [new Error(`${addExceptionMessage}${args[0]}`)] : [];
    interceptFunction(...prefix, ...args, ...trace);
  };
}

function interceptAssert(options: ConsoleInterceptionOptions): void {
  const prefix = options.prefix === undefined ? [] : [options.prefix];
  const original = originalOf('assert');
  console.assert = (condition, ...args) => {
    if (condition) return;
    if (!options.silenceConsoleLog) original.call(console, false, ...prefix, ...args);
    options.interceptFunction?.(
      ...prefix,
      ...args,
      new Error(`${options.addExceptionMessage ?? 'Assertion failed: '}${args[0]}`),
    );
  };
}

function originalOf(name: Method): Print {
  originals[name] ??= console[name] as Print;
  return originals[name];
}
