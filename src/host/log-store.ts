import { DataEventDispatcher, type IDataEvent } from '#foundation/contract/events';
import type { LogAppender, LogLevel } from '#foundation/contract/logging';
import { BoundedBuffer } from '#foundation/log/buffers';
import { formatTimestamp, logParamsToString } from '#foundation/log/log-text';
import { withoutSecrets } from '#foundation/log/secrets';

/** Who writes: a module of the host, or the id of a window. */
export type LogOrigin = string | number;

/** What the error report takes along: the latest lines of the host and of all windows. */
export class LogStore {
  private readonly lines: BoundedBuffer<string>;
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

  log(level: LogLevel, origin: LogOrigin, ...values: readonly unknown[]): void {
    const { message: text, error } = logParamsToString({}, ...values) ?? { message: '' };
    const trace = error ? logParamsToString({ stack: true, allowNewline: true }, error)?.message : '';
    const line = withoutSecrets(`${formatTimestamp()} ${level} ${origin} ${text}${trace && `\n  ${trace}`}`);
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

/** The log of this process and its windows. */
export const logStore = new LogStore();

/** Takes the lines of the host's own loggers. */
export const hostAppender: LogAppender = {
  factory:
    (level, category) =>
    (...args) =>
    () =>
      logStore.log(level, category, ...args),
};
