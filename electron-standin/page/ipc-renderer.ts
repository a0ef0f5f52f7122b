/*
 * The page's end of the messages to the host. Outgoing calls and ports get a number from one
 * counter and are kept in maps under it; `receive` uses the number that comes back to settle the
 * right promise or reach the right port. Messages by channel go to each listener registered for
 * it, and a channel or number that is not known is passed over.
 */
import type { FromPage, ToPage } from './protocol';

interface Connection {
  post(message: FromPage): void;
  listen(receive: (message: ToPage) => void): void;
}

type Listener = (event: object, ...args: unknown[]) => void;

interface Request {
  readonly resolve: (result: unknown) => void;
  readonly reject: (error: Error) => void;
}

export class IpcRenderer {
  private lastId = 0;
  private readonly listeners = new Map<string, Set<Listener>>();
  private readonly requests = new Map<number, Request>();
  private readonly ports = new Map<number, MessagePort>();

  constructor(
    private readonly connection: Connection,
    private readonly leave: () => void,
  ) {
    connection.listen((message) => this.receive(message));
  }

  send(channel: string, ...args: unknown[]): void {
    this.connection.post(['send', channel, args]);
  }

  invoke(channel: string, ...args: unknown[]): Promise<unknown> {
    const id = ++this.lastId;
    return new Promise((resolve, reject) => {
      this.requests.set(id, { resolve, reject });
      this.connection.post(['invoke', channel, args, id]);
    });
  }

  /** Hands ports over to the host, which then hears what is posted on their other ends. */
  postMessage(channel: string, message: unknown, ports: MessagePort[] = []): void {
    // Messages already waiting on a port arrive as events in later tasks, so the host gets 'hand
    // over' before the first 'port' message.
    const ids = ports.map((port) => this.forward(port));
    this.connection.post(['hand over', channel, message, ids]);
  }

  on(channel: string, listener: Listener): this {
    const listeners = this.listeners.get(channel) ?? new Set();
    // Listeners form a set, so one added twice for a channel is called once and removed by a
    // single `off`.
    this.listeners.set(channel, listeners.add(listener));
    return this;
  }

  off(channel: string, listener: Listener): this {
    this.listeners.get(channel)?.delete(listener);
    return this;
  }

  private forward(port: MessagePort): number {
    const id = ++this.lastId;
    this.ports.set(id, port);
    port.addEventListener('message', ({ data }) => this.connection.post(['port', id, data]));
    port.addEventListener('close', () => {
      // `delete` is true only while the number is still known, so a port that the host closed
      // first isn't reported back to it.
      if (this.ports.delete(id)) this.connection.post(['close port', id]);
    });
    // With `addEventListener` a port stays silent until it is started; only setting `onmessage`
    // starts it by itself.
    port.start();
    return id;
  }

  private receive(message: ToPage): void {
    switch (message[0]) {
      case 'leave':
        this.leave();
        return;
      case 'port':
        this.ports.get(message[1])?.postMessage(message[2]);
        return;
      case 'close port':
        this.ports.get(message[1])?.close();
        this.ports.delete(message[1]);
        return;
      case 'send':
        for (const listener of this.listeners.get(message[1]) ?? []) {
          listener({ sender: this, ports: [] }, ...message[2]);
        }
        return;
      case 'reply':
        this.requests.get(message[1])?.resolve(message[2]);
        this.requests.delete(message[1]);
        return;
      case 'failure':
        this.requests.get(message[1])?.reject(new Error(message[2]));
        this.requests.delete(message[1]);
    }
  }
}
