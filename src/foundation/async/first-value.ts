import { type Observable, take } from 'rxjs';
import { getLogger } from '../log/log-factory';

const log = getLogger('firstValueFrom');

/** Fails with a trace of the caller, where the failure itself is a mere text or no value comes. */
export function firstValueFrom<T>(observable: Observable<T>): Promise<T> {
  const failure = new Error();
  return new Promise((resolve, reject) => {
    observable.pipe(take(1)).subscribe({
      next: resolve,
      error: (error: unknown) => {
        if (typeof error === 'string') {
          failure.message = error;
          reject(failure);
        } else {
          log.w('firstValueFrom error', failure)();
          reject(error);
        }
      },
      // Comes after the value, too, when there was one; the promise is settled by then.
      complete: () => {
        failure.message = 'no data received - complete before value';
        reject(failure);
      },
    });
  });
}
