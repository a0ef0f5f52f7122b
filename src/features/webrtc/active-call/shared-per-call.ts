import { finalize, type Observable, shareReplay } from 'rxjs';

/**
 * Everybody who follows the same call shares one subscription, and gets the last value at once. After somebody has left,
 * whoever comes next begins a new one.
 */
export function sharedPerCall<T>(
  follow: (callId: string) => Observable<T>,
): (callId: string) => Observable<T> {
  const followed = new Map<string, Observable<T>>();
  return (callId) => {
    const known = followed.get(callId);
    if (known) return known;
    const shared: Observable<T> = follow(callId).pipe(
      shareReplay({ bufferSize: 1, refCount: true }),
      finalize(() => {
        if (followed.get(callId) === shared) followed.delete(callId);
      }),
    );
    followed.set(callId, shared);
    return shared;
  };
}
