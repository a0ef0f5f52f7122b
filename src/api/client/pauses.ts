import { type Clock, systemClock } from '#foundation/clock';
import type { IDataEvent, Remover } from '#foundation/contract/events';
import { getLogger } from '#foundation/contract/logging';
import type { ApiClientService } from '../contract/api-client';

const log = getLogger('ApiClientService');

/** Long enough for a look at another tab. */
const iosSuspendTimeoutMsecs = 10_000;

/**
 * For browsers on iOS, which stop hidden pages without a word: the connection is put to sleep in good order before.
 * `hidden` follows the visibility of the page.
 */
export function suspendWhileHidden(
  api: ApiClientService,
  hidden: IDataEvent<boolean>,
  delayMsecs = iosSuspendTimeoutMsecs,
  clock: Clock = systemClock,
): Remover {
  let wasHidden = false;
  let suspended = false;
  let cancelTimer = () => {};
  const suspend = () => {
    suspended = true;
    api.suspend('visibility hidden');
  };
  const remove = hidden.on((isHidden) => {
    if (isHidden === wasHidden) return;
    wasHidden = isHidden;
    cancelTimer();
    if (isHidden) cancelTimer = clock.after(delayMsecs, suspend);
    else if (suspended) api.resume();
    else void api.forceRecheck();
    if (!isHidden) suspended = false;
  });
  return () => {
    cancelTimer();
    remove();
  };
}

const disturbed = new WeakSet<ApiClientService>();

/** Shows developers how the application takes a connection that is away for a while. */
export function simulateConnectionProblem(
  api: ApiClientService,
  delayMsecs: number,
  newConnection: boolean,
  clock: Clock = systemClock,
): void {
  if (disturbed.has(api)) return;
  disturbed.add(api);
  const kind = newConnection ? 'new connection' : 'same connection';
  log.w(`Simulating connection problem, ${delayMsecs > 0 ? `${delayMsecs}ms` : 'no'} delay, ${kind}`)();
  if (newConnection) void api.disconnect();
  else api.suspend('simulate connection problem');

  const wait = (remaining: number): void => {
    if (remaining <= 0) {
      log.w('Re-establishing connection now')();
      if (newConnection) api.connect();
      else api.resume();
      disturbed.delete(api);
      return;
    }
    if (remaining < delayMsecs) log.w(`Connection available again in ${remaining}ms`)();
    clock.after(Math.min(remaining, 1000), () => wait(remaining - 1000));
  };
  wait(delayMsecs);
}
