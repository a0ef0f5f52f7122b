import type { Logger, LogLevel, Printer, PrinterFactory, ReasonOptions } from '../contract/logging';
import { logReason } from './log-reason';

/** Makes the printers of one process: for its console, its log store or a phone's log. */
export interface LogAppender {
  factory(level: LogLevel, category: string): PrinterFactory;
}

export interface LoggerSettings {
  readonly level: LogLevel;
  readonly appender: LogAppender;
  /** Shows debug lines on consoles that hide theirs. */
  readonly debugAsInfo?: boolean;
  readonly traceAsInfo?: boolean;
}

const levels: readonly LogLevel[] = ['Trace', 'Debug', 'Info', 'Warn', 'Error', 'Fatal', 'Assert'];

const noPrinter: Printer = () => {};
const off: PrinterFactory = () => noPrinter;

/** Says nothing until it gets its settings. */
export class CategoryLogger implements Logger {
  level: LogLevel | undefined;
  t = off;
  d = off;
  i = off;
  w = off;
  e = off;
  f = off;
  a = off;

  constructor(readonly category: string) {}

  updateConfig({ level, appender, debugAsInfo, traceAsInfo }: LoggerSettings): void {
    this.level = level;
    const factory = (of: LogLevel, as = of, enabled = this.isEnabled(of)) =>
      enabled ? appender.factory(as, this.category) : off;
    // Whoever looks for a fault at the debug level wants the traces too.
    this.t = factory('Trace', traceAsInfo ? 'Info' : 'Trace', this.debugEnabled);
    this.d = factory('Debug', debugAsInfo ? 'Info' : 'Debug');
    this.i = factory('Info');
    this.w = factory('Warn');
    this.e = factory('Error');
    this.f = factory('Fatal');
    this.a = factory('Assert');
  }

  get traceEnabled(): boolean {
    return this.isEnabled('Trace');
  }

  get debugEnabled(): boolean {
    return this.isEnabled('Debug');
  }

  isEnabled(level: LogLevel): boolean {
    return this.level !== undefined && levels.indexOf(this.level) <= levels.indexOf(level);
  }

  reason(message: string, reason: unknown, options?: ReasonOptions): Printer {
    return logReason(this, message, reason, options);
  }
}
