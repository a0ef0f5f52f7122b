import { LogHelper } from '#foundation/contract/logging';

export interface LogEntry {
  readonly message: string;
  readonly error?: unknown;
}

/** For the console our loggers put the time first, which whoever keeps a line does as well. */
const time = /^\d\d:\d\d:\d\d\.\d{3} /;

export function toLogEntry(args: readonly unknown[]): LogEntry {
  const { message, error } = LogHelper.logParamsToString({}, ...args) ?? {};
  return { message: message?.replace(time, '') || 'No log message', error };
}

/** Never fails, as a log line must not break what it tells about. */
export function renderLogEntry({ message, error }: LogEntry, withStack: boolean): string {
  if (error === undefined) return message;
  try {
    return `${message}\n  ${LogHelper.logStringify(error, { stack: withStack, allowNewline: true })}`;
  } catch (failure) {
    const { name, message: reason } = failure as Error;
    return `Failure to resolve log entry - ${name}: ${reason}`;
  }
}
