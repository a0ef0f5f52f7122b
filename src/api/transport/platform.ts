import { type Clock, systemClock } from '#foundation/clock';
import type { PageAddress } from './base-url';
import { PendingLogouts } from './pending-logouts';

export type Frame = string | Uint8Array;

export interface Socket {
  send(frame: Frame): void;
  close(): void;
}

export interface SocketHandlers {
  opened(): void;
  received(frame: Frame): void;
  closed(code: number, reason: string): void;
}

/** What a connection needs around it; tests bring their own. */
export interface TransportPlatform {
  readonly clock: Clock;
  readonly random: () => number;
  readonly fetch: typeof fetch;
  readonly openSocket: (url: string, protocol: string | undefined, handlers: SocketHandlers) => Socket;
  readonly page?: PageAddress;
  /** Calls whenever the machine has a network again; the result calls it off. */
  readonly onNetworkBack: (run: () => void) => () => void;
  readonly logouts: PendingLogouts;
}

export const systemPlatform: TransportPlatform = {
  clock: systemClock,
  random: () => Math.random(),
  fetch: (...request) => fetch(...request),
  openSocket,
  get page() {
    return globalThis.location;
  },
  onNetworkBack(run) {
    globalThis.addEventListener?.('online', run);
    return () => globalThis.removeEventListener?.('online', run);
  },
  logouts: new PendingLogouts(),
};

function openSocket(url: string, protocol: string | undefined, handlers: SocketHandlers): Socket {
  const socket = new WebSocket(url, protocol ? [protocol] : []);
  socket.binaryType = 'arraybuffer'; // blobs are read later and would lose their order
  socket.onopen = () => handlers.opened();
  socket.onmessage = ({ data }) => handlers.received(typeof data === 'string' ? data : new Uint8Array(data));
  socket.onclose = ({ code, reason }) => handlers.closed(code, reason);
  return {
    send: (frame) => {
      // One that is closing drops it all the same, and the browser reports an error.
      if (socket.readyState === socket.OPEN) socket.send(frame as string | Uint8Array<ArrayBuffer>);
    },
    close: () => socket.close(),
  };
}
