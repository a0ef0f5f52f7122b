import { getLogger } from '#foundation/contract/logging';
import type { ConnectionCallbacks } from '../contract/connection';

const log = getLogger('ServerConnection');

/** A mistake of whoever listens must cost neither the connection nor the next message. */
export function guarded(callbacks: ConnectionCallbacks): ConnectionCallbacks {
  const guard =
    <T extends unknown[]>(call: (...args: T) => void) =>
    (...args: T) => {
      try {
        call(...args);
      } catch (error) {
        log.reason('A callback of the connection', error)();
      }
    };
  return {
    onmessage: guard((message) => callbacks.onmessage(message)),
    onloginrequired: guard((userName) => callbacks.onloginrequired(userName)),
    onstatus: guard((status) => callbacks.onstatus(status)),
    onlogoutdone: guard(() => callbacks.onlogoutdone()),
  };
}
