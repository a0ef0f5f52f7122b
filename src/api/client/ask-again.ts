import { type MonoTypeOperatorFunction, retry, tap, timer } from 'rxjs';

const firstPause = 30_000;
const longestPause = 30 * 60_000;

/** What the server refuses now, it may answer once it has started completely, or somebody has got a right. */
export const askAgain =
  <T>(refused: (error: unknown) => void): MonoTypeOperatorFunction<T> =>
  (source) =>
    source.pipe(
      tap({ error: refused }),
      retry({
        delay: (_, refusals) => timer(Math.min(firstPause * 2 ** (refusals - 1), longestPause)),
        resetOnSuccess: true,
      }),
    );
