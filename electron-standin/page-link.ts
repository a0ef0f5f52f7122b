/*
 * Carries messages between the host and one page. What arrives is decoded and dispatched: messages
 * and calls go to the `ipcMain` that all links share, port traffic to this link's own ports, menu
 * and zoom requests to callbacks. What leaves is gathered into a batch and delivered later in one
 * go, except for `letGo`.
 */
import { EventEmitter } from 'node:events';
import type { IpcMainEvent, IpcMainInvokeEvent } from 'electron';
import { decode, encode } from './codec';
import { MessagePortMain } from './message-port';
import type { ContextMenuParams, FromPage } from './page/protocol';

type Handler = (event: IpcMainInvokeEvent, ...args: unknown[]) => unknown;

class IpcMain extends EventEmitter {
  readonly handlers = new Map<string, Handler>();

  handle(channel: string, handler: Handler): void {
    // A call gets a single answer, so a second handler is refused rather than put in place of the
    // first.
    if (this.handlers.has(channel)) throw new Error(`There is a handler for '${channel}' already`);
    this.handlers.set(channel, handler);
  }
}

export const ipcMain = new IpcMain();

/** The host's end of one page's messages and ports. */
export class PageLink {
  private readonly ports = new Map<number, MessagePortMain>();
  private batch: string[] = [];

  constructor(
    /** Runs what is needed on the page to deliver a batch. */
    private readonly deliver: (batch: string) => Promise<unknown>,
    private readonly describeSender: () => object,
    private readonly offerContextMenu: (params: ContextMenuParams) => void,
    private readonly zoom: (factor: number) => void,
  ) {}

  send(channel: string, ...args: unknown[]): void {
    this.post('send', channel, args);
  }

  /** Lets the page close or go elsewhere without asking. */
  letGo(): Promise<unknown> {
    // Goes past the batch, so that the caller gets a promise for this very delivery; messages
    // still gathered follow later.
    return this.deliver(`[${encode(['leave'])}]`);
  }

  receive(batch: string): void {
    for (const message of decode(batch) as FromPage[]) this.dispatch(message);
  }

  end(): void {
    for (const port of this.ports.values()) port.ended();
    this.ports.clear();
  }

  private dispatch(message: FromPage): void {
    switch (message[0]) {
      case 'hello':
        this.end();
        return;
      case 'send':
        ipcMain.emit(message[1], this.event(), ...message[2]);
        return;
      case 'invoke':
        void this.answer(message[1], message[2], message[3]);
        return;
      case 'hand over':
        // The ports are registered before the event is emitted, so 'port' messages further on in
        // the same batch find them.
        ipcMain.emit(message[1], this.event(message[3].map((id) => this.accept(id))), message[2]);
        return;
      case 'port':
        this.ports.get(message[1])?.receive(message[2]);
        return;
      case 'close port':
        this.ports.get(message[1])?.ended();
        this.ports.delete(message[1]);
        return;
      case 'context menu':
        this.offerContextMenu(message[1]);
        return;
      case 'zoom':
        this.zoom(message[1]);
    }
  }

  private event(ports: MessagePortMain[] = []): IpcMainEvent & IpcMainInvokeEvent {
    const reply = (channel: string, ...args: unknown[]) => this.send(channel, ...args);
    return { ...this.describeSender(), ports, reply } as never;
  }

  private async answer(channel: string, args: unknown[], request: number): Promise<void> {
    try {
      const handler = ipcMain.handlers.get(channel);
      if (!handler) throw new Error('No handler is registered for it.');
      // Encoding happens within this `try` too, so a result that `encode` throws on reaches the
      // page as a failure instead of leaving its request open.
      this.post('reply', request, await handler(this.event(), ...args));
    } catch (error) {
      this.post('failure', request, `Error invoking remote method '${channel}': ${error}`);
    }
  }

  private accept(id: number): MessagePortMain {
    const port = new MessagePortMain(() => ({
      // `message` is placed into the text as it is, so it must be encoded already; going through
      // `post` would encode it twice.
      deliver: (message) => this.postText(`["port",${id},${message}]`),
      close: () => {
        this.ports.delete(id);
        this.post('close port', id);
      },
    }));
    this.ports.set(id, port);
    return port;
  }

  private post(...message: unknown[]): void {
    this.postText(encode(message));
  }

  private postText(message: string): void {
    // `push` returns the new length, so only the first message of a batch schedules a flush, and
    // those after it ride along.
    if (this.batch.push(message) === 1) setImmediate(() => this.flush());
  }

  private flush(): void {
    void this.deliver(`[${this.batch.join(',')}]`);
    this.batch = [];
  }
}
