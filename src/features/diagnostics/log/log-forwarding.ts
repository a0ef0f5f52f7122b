import type { LogLevel } from '#foundation/contract/logging';
import { renderLogEntry, toLogEntry } from './log-line';

export const logLimits = {
  LogLimitIntervalMsecs: 10_000,
  MaxLogsWithStackTrace: 100,
  MaxLogsWithoutStackTrace: 2000,
};

export type Send = (level: Exclude<LogLevel, 'Assert'>, line: string) => void;

/** Hands a window's log to the host, but never so much that a fault in a loop keeps both busy. */
export class LogForwarder {
  private intervalStart = Number.NEGATIVE_INFINITY;
  private lines = 0;
  private linesWithError = 0;

  constructor(
    private readonly send: Send,
    private readonly now: () => number = Date.now,
  ) {}

  forwardToHost(level: LogLevel, args: readonly unknown[]): void {
    const now = this.now();
    if (now - this.intervalStart > logLimits.LogLimitIntervalMsecs) {
      this.intervalStart = now;
      this.lines = 0;
      this.linesWithError = 0;
    }
    this.lines++;
    if (this.lines > logLimits.MaxLogsWithoutStackTrace) {
      if (this.lines === logLimits.MaxLogsWithoutStackTrace + 1) this.send('Warn', 'Loglimit reached');
      return;
    }
    const entry = toLogEntry(args);
    if (entry.error !== undefined) this.linesWithError++;
    const line = renderLogEntry(entry, this.linesWithError <= logLimits.MaxLogsWithStackTrace);
    this.send(level === 'Assert' ? 'Error' : level, line);
  }
}
