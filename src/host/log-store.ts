import { DataEventDispatcher, type IDataEvent } from '../foundation/contract/events';
import type { LogLevel, Printer, ReasonOptions } from '../foundation/contract/logging';
import { BoundedBuffer } from '../foundation/log/buffers';
import { logReason } from '../foundation/log/log-reason';
import { formatDate, logParamsToString, resolveLogParams } from '../foundation/log/log-text';
import { type LogAppender } from '../foundation/log/logger';

export type HostLogLevel = LogLevel | 'Status';

/** Who writes: a short code of the host's own modules, or the id of a window. */
export type LogOrigin = string | number;

const done: Printer = () => {};

/** What the error report takes along: the latest lines of the host and of all windows. */
export class LogStore {
  private readonly lines: BoundedBuffer<string>;
  private readonly logs = new Map<LogOrigin, LogImpl>();
  private readonly errorPresent = new DataEventDispatcher<boolean>(false);

  constructor(maxLines = 20_000, maxCharacters = 10_000_000) {
    this.lines = new BoundedBuffer(maxLines, maxCharacters);
  }

  /** Whether an error has been logged since the last reset. */
  get logErrorPresent(): IDataEvent<boolean> {
    return this.errorPresent;
  }

  resetErrorPresent(): void {
    this.errorPresent.trigger(false);
  }

  getLog(origin: LogOrigin): LogImpl {
    const log = this.logs.get(origin) ?? new LogImpl(origin, this);
    this.logs.set(origin, log);
    return log;
  }

  unregisterWindowOrigin(windowId: number): void {
    this.logs.delete(windowId);
  }

  log(level: HostLogLevel, origin: LogOrigin, message: unknown, ...values: unknown[]): void {
    const { message: text, error } = logParamsToString({}, message, ...values) ?? { message: '' };
    const trace = error ? logParamsToString({ stack: true, allowNewline: true }, error)?.message : '';
    const line = `${now()} ${level} ${origin} ${text}${trace && `\n  ${trace}`}`;
    this.lines.add(line.length, line);
    if (level === 'Error' || level === 'Fatal') this.errorPresent.trigger(true);
  }

  getLogMessages(): string[] {
    return this.lines.getAll();
  }

  /** Gets the stored lines, then each new one; for the console while developing. */
  addListener(listener: (line: string) => void): () => void {
    return this.lines.addListener(listener);
  }
}

/** The host's own loggers write at once; what they return is there so that they can be called like others. */
export class LogImpl {
  constructor(
    readonly origin: LogOrigin,
    private readonly store: LogStore,
  ) {}

  readonly t = this.writer('Trace');
  readonly d = this.writer('Debug');
  readonly i = this.writer('Info');
  readonly w = this.writer('Warn');
  readonly e = this.writer('Error');
  readonly f = this.writer('Fatal');
  readonly status = this.writer('Status');

  readonly debug = this.d;
  readonly info = this.i;
  readonly warn = this.w;
  readonly error = this.e;

  /** Writes when the condition holds, unlike the console's assertion. */
  a(condition: unknown, message: unknown, ...values: unknown[]): Printer {
    return condition ? this.d(message, ...values) : done;
  }

  reason(message: string, reason: unknown, options?: ReasonOptions): Printer {
    return logReason(this, message, reason, options);
  }

  private writer(level: HostLogLevel) {
    return (message: unknown, ...values: unknown[]): Printer => {
      this.store.log(level, this.origin, message, ...values);
      return done;
    };
  }
}

/** The day counts here: the host runs for weeks. */
export function now(time = new Date()): string {
  const two = (value: number) => String(value).padStart(2, '0');
  return `${time.getFullYear()}-${two(time.getMonth() + 1)}-${two(time.getDate())} ${formatDate(time)}`;
}

/** The log of this process and its windows. */
export const logStore = new LogStore();

const moduleLog = logStore.getLog('LOG');

/** Takes the lines of the code that the host shares with the windows. */
export function forwardLog(level: HostLogLevel, message: unknown, ...values: unknown[]): void {
  if (!message) moduleLog.w('Forwarding log with empty parameters');
  else logStore.log(level, 'LOG', message, ...values);
}

export const hostAppender: LogAppender = {
  factory:
    (level, category) =>
    (...args) =>
    () =>
      forwardLog(level, `${category}:`, ...resolveLogParams(args)),
};
