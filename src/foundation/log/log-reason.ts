import type { Logger, Printer, ReasonOptions } from '../contract/logging';
import { errorToJson } from '../errors/error-record';
import { logStringify } from './log-text';

type Levels = Pick<Logger, 'w' | 'e'>;

/** Logs a failure at the level its kind deserves. */
export function logReason(
  logger: Levels,
  message: string,
  reason: unknown,
  options: ReasonOptions = {},
): Printer {
  if (reason instanceof Promise) {
    reason.catch((failure) => logReason(logger, message, failure, options)());
    return () => {};
  }
  try {
    const text = `${message ? `${message} failed with ` : 'Failed with '}${logStringify(reason)}`;
    if (reason instanceof Error) return (options.logErrorAsWarn ? logger.w : logger.e)(text, reason);
    if (isClientError(reason)) {
      // A lost connection is nobody's fault, and it ends many requests at once.
      const mild = options.logErrorAsWarn || reason.type === 'Disconnect';
      return mild ? logger.w(text) : logger.e(text, reason);
    }
    return (options.logNonErrorAsWarn ? logger.w : logger.e)(text);
  } catch (error) {
    logger.e('Failed to log reason', error)();
    return (options.logNonErrorAsWarn ? logger.w : logger.e)(message, reason);
  }
}

/** Its class lives in a layer above; the tag of its record tells it. */
function isClientError(reason: unknown): reason is { readonly type?: string } {
  return errorToJson(reason).type === 'ApiClientError';
}
