import type { HostPort, Target } from '../contract/windows';
import { Messenger } from './messenger';
import { type Message, Outbox } from './wire';

/** One end of a port, whose other end is the host or a single partner. */
export class PortMessenger extends Messenger {
  constructor(id: Target, port: Pick<HostPort, 'onmessage' | 'postMessage'>) {
    const outbox = new Outbox(
      (batch) => port.postMessage(batch),
      (message, error) => this.refused(message, error),
    );
    super(id, (message) => outbox.add(message));
    port.onmessage((batch) => {
      for (const message of batch as Message[]) {
        message.sender ??= 'Host';
        this.receive(message);
      }
    });
  }
}

/**
 * For the services of a worker thread: each of the two ends reaches the other one as `Host`. Whoever started the worker
 * calls `partnerLost` when it has ended.
 */
export function createWorkerLink(port: Pick<HostPort, 'onmessage' | 'postMessage'>): Messenger {
  const link = new PortMessenger('Host', port);
  link.receive({ kind: 'ready' });
  return link;
}
