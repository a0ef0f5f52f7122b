import { type MonoTypeOperatorFunction, Observable, race, retry, Subject, tap, timer } from 'rxjs';

const firstPause = 10_000;
/** Nobody waits much longer than the disturbance lasted. */
const longestPause = 5 * 60_000;

/** For whoever waits in this window. */
const atOnce = new Subject<void>();
/** A server that has started anew may have other answers. */
export const sessionBegan = (): void => atOnce.next();

/** Older phones have none, and just one window. */
const openChannel = () => ('BroadcastChannel' in globalThis ? new BroadcastChannel('ask again') : undefined);

/** Services ask for all windows, so the one where somebody presses a button may be another. */
const impatience = new Observable<void>((subscriber) => {
  const channel = openChannel();
  if (channel) channel.onmessage = () => subscriber.next();
  return () => channel?.close();
});

/** Whatever was refused is asked for at once, for somebody who does not want to wait any longer. */
export function askAgainNow(): void {
  const channel = openChannel();
  if (!channel) atOnce.next();
  channel?.postMessage('');
  channel?.close();
}

/** What the server refuses now, it may answer once it has started completely, or somebody has got a right. */
export const askAgain =
  <T>(refused: (error: unknown) => void, longest = longestPause): MonoTypeOperatorFunction<T> =>
  (source) =>
    source.pipe(
      tap({ error: refused }),
      retry({
        delay: (_, refusals) =>
          race(timer(Math.min(firstPause * 2 ** (refusals - 1), longest)), impatience, atOnce),
        resetOnSuccess: true,
      }),
    );
