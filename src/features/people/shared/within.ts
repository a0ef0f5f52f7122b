import { type MonoTypeOperatorFunction, timeout } from 'rxjs';

/** Fails when nothing has come by then; 0 waits without limit. */
export const within = <T>(msecs: number, what: string): MonoTypeOperatorFunction<T> =>
  msecs > 0 && Number.isFinite(msecs)
    ? timeout({
        first: msecs,
        with: () => {
          throw new Error(`Nothing is known in time of ${what}`);
        },
      })
    : (source) => source;
