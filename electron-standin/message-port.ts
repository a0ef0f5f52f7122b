/*
 * Ports in the manner of Electron's main process, which don't know what lies at their other end. A
 * posted message is encoded and given to an `OtherEnd`; what comes back enters through `receive`
 * and waits until `start`. `MessageChannelMain` joins two ports directly.
 */
import { EventEmitter } from 'node:events';
import type { MessagePortMain as ElectronPort, MessageEvent } from 'electron';
import { decode, encode } from './codec';

/** Takes what is posted on a port to its other end. */
export interface OtherEnd {
  deliver(message: string): void;
  close(): void;
}

export class MessagePortMain
  extends EventEmitter<{ message: [event: MessageEvent]; close: [] }>
  implements Pick<ElectronPort, 'postMessage' | 'start' | 'close'>
{
  /** Messages wait here until the port is started. */
  private waiting: unknown[] | undefined = [];
  private open = true;

  constructor(private readonly otherEnd: () => OtherEnd) {
    super();
  }

  postMessage(message: unknown): void {
    // Encoded even when the port is closed, so a value that can't be cloned throws either way.
    const text = encode(message);
    if (this.open) this.otherEnd().deliver(text);
  }

  start(): void {
    const waiting = this.waiting ?? [];
    this.waiting = undefined;
    for (const data of waiting) this.emit('message', { data, ports: [] });
  }

  close(): void {
    if (!this.open) return;
    this.otherEnd().close();
    this.ended();
  }

  receive(data: unknown): void {
    if (this.waiting) this.waiting.push(data);
    else this.emit('message', { data, ports: [] });
  }

  /** The other end is gone. */
  ended(): void {
    if (!this.open) return;
    this.open = false;
    this.emit('close');
  }
}

/** A pair of ports within the host. */
export class MessageChannelMain {
  /**
   * Functions rather than ports, as `port2` doesn't exist yet when `port1` is made.
   */
  readonly port1: MessagePortMain = new MessagePortMain(() => towards(this.port2));
  readonly port2: MessagePortMain = new MessagePortMain(() => towards(this.port1));
}

function towards(port: MessagePortMain): OtherEnd {
  return {
    // Delivered in a later turn, so `postMessage` returns before the other side's listeners run;
    // messages keep their order.
    deliver: (message) => setImmediate(() => port.receive(decode(message))),
    close: () => setImmediate(() => port.ended()),
  };
}
