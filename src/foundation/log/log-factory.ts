import type { LogLevel } from '../contract/logging';
import { consoleAppender } from './console';
import { CategoryLogger, type LoggerSettings } from './logger';

export interface LogSettings extends LoggerSettings {
  /** Levels of single categories, such as one under suspicion. */
  readonly levels?: Readonly<Record<string, LogLevel>>;
}

const loggers = new Map<string, CategoryLogger>();
let settings: LogSettings = { level: 'Warn', appender: consoleAppender };

/** One logger per class or service, named after it; works in the host, in windows and in workers. */
export function getLogger(category: string): CategoryLogger {
  let logger = loggers.get(category);
  if (!logger) {
    logger = new CategoryLogger(category);
    loggers.set(category, logger);
    apply(logger);
  }
  return logger;
}

/** Called when a process starts; a later call changes the loggers that exist, too. */
export function configureLogging(changes: Partial<LogSettings>): void {
  settings = { ...settings, ...changes };
  loggers.forEach(apply);
}

function apply(logger: CategoryLogger): void {
  logger.updateConfig({ ...settings, level: settings.levels?.[logger.category] ?? settings.level });
}
