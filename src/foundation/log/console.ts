import type { LogLevel, PrinterFactory } from '../contract/logging';
import { formatDate, resolveLogParams } from './log-text';
import type { LogAppender } from './logger';

const consoleMethods = {
  Trace: 'trace',
  Debug: 'debug',
  Info: 'info',
  Warn: 'warn',
  Error: 'error',
  Fatal: 'error',
  Assert: 'assert',
} as const satisfies Record<LogLevel, keyof Console>;

/** The printer is the console's own method, so that the console names the caller's line. */
function binderForLevel(level: LogLevel, ...prefix: unknown[]): PrinterFactory {
  return (...args) => {
    const method = consoleMethods[level];
    if (method !== 'assert') return console[method].bind(console, ...prefix, ...resolveLogParams(args));
    const [condition, ...rest] = args;
    return console.assert.bind(console, !!condition, ...prefix, ...resolveLogParams(rest));
  };
}

export const consoleAppender: LogAppender = {
  factory:
    (level, category) =>
    (...args) =>
      binderForLevel(level, `${formatDate()} ${category}`)(...args),
};
