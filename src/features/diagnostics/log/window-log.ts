import type { LogLevel } from '#foundation/contract/logging';
import { BoundedBuffer } from '#foundation/log/buffers';
import { formatTimestamp } from '#foundation/log/log-text';
import { withoutSecrets } from '#foundation/log/secrets';
import { renderLogEntry, toLogEntry } from './log-line';

/** The latest lines of a window that has no host to keep them. */
export class WindowLog {
  private readonly lines: BoundedBuffer<string>;

  constructor(maxLines = 10_000, maxCharacters = 5_000_000) {
    this.lines = new BoundedBuffer(maxLines, maxCharacters);
  }

  add(level: LogLevel, args: readonly unknown[]): void {
    const text = withoutSecrets(renderLogEntry(toLogEntry(args), true));
    const line = `${formatTimestamp()} ${level} ${text}`;
    this.lines.add(line.length, line);
  }

  getLines(): readonly string[] {
    return this.lines.getAll();
  }
}

/** Filled from the first page on. */
export const windowLog = new WindowLog();
