import { isObservable, Observable, type Unsubscribable } from 'rxjs';
import { errorFromJson, errorToJson } from '../contract/errors';
import { DataEventDispatcher, type Remover } from '../contract/events';
import { IpcBase, type Sender } from '../contract/ipc';
import { getLogger } from '../contract/logging';
import type { Target, WindowId } from '../contract/windows';
import type { StatsLoggingHelper } from '../format/timing-stats';
import { pack, unpack } from './pack';
import { ChannelCounter } from './traffic';
import { type Answer, type Ask, failureInstead, type Message, type Notice } from './wire';

/** How many messages may wait for listeners, some of which may never come. */
const maxEarly = 1000;

type Listener = (sender: Sender, ...args: unknown[]) => unknown;

/** What this process asked and is still waiting for. */
interface Exchange {
  readonly channel: string;
  readonly next?: (data: unknown) => void;
  readonly done: (data: unknown) => void;
  readonly failed: (error: unknown) => void;
  readonly lost: () => void;
}

/** One process's end of all messages; `post` brings them to the host. */
export class Messenger extends IpcBase {
  readonly onIpcReady = new DataEventDispatcher<boolean>(false);

  private readonly log = getLogger('Messenger');
  private readonly received = new ChannelCounter();
  private readonly listeners = new Map<string, Listener[]>();
  private readonly handlers = new Map<string, Listener>();
  /** What nobody listened to yet, in the order it came. */
  private early: (Message & (Notice | Ask))[] = [];

  /** Begins anywhere, so that a late answer to an earlier page finds nobody in this one. */
  private nextId = Math.floor(Math.random() * 2 ** 40);
  private readonly asked = new Map<number, Exchange>();
  private readonly served = new Map<string, Unsubscribable>();
  private readonly resets = new Map<WindowId, Set<() => void>>();

  constructor(
    readonly uniqueWindowId: Target,
    private readonly post: (message: Message) => void,
    /** Notes how long answers take. */
    private readonly durations?: StatsLoggingHelper,
  ) {
    super();
  }

  send(target: Target, channel: string, ...args: unknown[]): void {
    this.post({ kind: 'send', target, channel, args: pack(args) });
  }

  broadcast(channel: string, ...args: unknown[]): void {
    this.send('Broadcast', channel, ...args);
  }

  on(channel: string, listener: (sender: Sender, ...args: never[]) => void): Remover {
    const added = listener as Listener;
    this.listeners.set(channel, [...(this.listeners.get(channel) ?? []), added]);
    this.deliverEarly();
    return () => {
      const left = this.listeners.get(channel)?.filter((other) => other !== added);
      if (left?.length) this.listeners.set(channel, left);
      else this.listeners.delete(channel);
    };
  }

  invoke<R>(target: Target, channel: string, ...args: unknown[]): Promise<R> {
    const answer = new Promise<R>((resolve, reject) => {
      this.ask(target, channel, args, {
        channel,
        done: resolve as (data: unknown) => void,
        failed: reject,
        lost: () => reject(new Error(`The window that was asked for ${channel} has closed`)),
      });
    });
    return this.durations?.wrapPromise(`invoke ${channel} ${target}`, () => answer) ?? answer;
  }

  follow<T>(target: Target, channel: string, ...args: unknown[]): Observable<T> {
    return new Observable<T>((subscriber) => {
      let id: number;
      const exchange: Exchange = {
        channel,
        next: (data) => subscriber.next(data as T),
        done: () => subscriber.complete(),
        failed: (error) => subscriber.error(error),
        lost: () => {
          id = this.ask(target, channel, args, exchange);
        },
      };
      exchange.lost();
      return () => {
        if (this.asked.delete(id)) this.post({ kind: 'stop', id });
      };
    });
  }

  handle(channel: string, listener: (sender: Sender, ...args: never[]) => unknown): Remover {
    if (this.handlers.has(channel)) {
      this.log.e(`Somebody already answers on ${channel}`)();
      return () => {};
    }
    this.handlers.set(channel, listener as Listener);
    this.deliverEarly();
    return () => {
      if (this.handlers.get(channel) === listener) this.handlers.delete(channel);
    };
  }

  registerOnWindowReset(window: WindowId, callback: () => void): Remover {
    const callbacks = this.resets.get(window) ?? new Set();
    this.resets.set(window, callbacks.add(callback));
    return () => {
      callbacks.delete(callback);
      if (!callbacks.size && this.resets.get(window) === callbacks) this.resets.delete(window);
    };
  }

  /** Takes what the host delivers. */
  receive(message: Message): void {
    switch (message.kind) {
      case 'send':
        this.notify(message);
        break;
      case 'ask':
        this.answer(message);
        break;
      case 'stop':
        this.stop(message.sender!, message.id);
        break;
      case 'reset':
        this.reset(message.window);
        break;
      case 'ready':
        this.onIpcReady.triggerIfChanged(true);
        break;
      default:
        this.hear(message);
    }
  }

  /** Takes back what cannot be copied, and so never left. */
  refused(message: Message, error: unknown): void {
    const failure = failureInstead(message, error);
    if (failure) {
      this.post(failure);
    } else if (message.kind === 'ask') {
      const exchange = this.asked.get(message.id);
      this.asked.delete(message.id);
      exchange?.failed(error);
    } else {
      this.log.e(`Cannot send a message of kind ${message.kind}`, error)();
    }
  }

  /** Without a router nobody else can tell that the other end has gone. */
  partnerLost(): void {
    for (const subscription of this.served.values()) subscription.unsubscribe();
    for (const id of [...this.asked.keys()]) this.hear({ kind: 'lost', id });
  }

  private notify(message: Message & Notice): void {
    const listeners = this.listeners.get(message.channel);
    if (!listeners) {
      if (message.target !== 'Broadcast') this.keep(message);
      return;
    }
    this.received.count(message.channel);
    const sender = this.senderOf(message);
    for (const listener of listeners) {
      try {
        listener(sender, ...argsOf(message));
      } catch (error) {
        this.log.reason(`Listener on ${message.channel}`, error)();
      }
    }
  }

  private answer(message: Message & Ask): void {
    const handler = this.handlers.get(message.channel);
    if (!handler) {
      this.keep(message);
      return;
    }

    this.received.count(message.channel);
    const to = { target: message.sender!, id: message.id };
    const done = (data: unknown) => this.post({ kind: 'done', ...to, data: pack(data) });
    const failed = (error: unknown) => this.post({ kind: 'failed', ...to, data: errorToJson(error) });
    let result: unknown;
    try {
      result = handler(this.senderOf(message), ...argsOf(message));
    } catch (error) {
      failed(error);
      return;
    }
    if (!isObservable(result)) {
      Promise.resolve(result).then(done, failed);
      return;
    }
    const key = exchangeKey(message.sender!, message.id);
    const subscription = result.subscribe({
      next: (data) => this.post({ kind: 'next', ...to, data: pack(data) }),
      error: failed,
      complete: () => done(undefined),
    });
    this.served.set(key, subscription);
    subscription.add(() => this.served.delete(key));
  }

  private stop(sender: Target, id: number): void {
    this.served.get(exchangeKey(sender, id))?.unsubscribe();
    this.early = this.early.filter((ask) => ask.kind !== 'ask' || ask.id !== id || ask.sender !== sender);
  }

  private hear(message: (Answer | { kind: 'lost'; id: number }) & Message): void {
    const exchange = this.asked.get(message.id);
    if (!exchange) return;
    this.received.count(exchange.channel);
    if (message.kind !== 'next') this.asked.delete(message.id);
    try {
      if (message.kind === 'failed') exchange.failed(errorFromJson(exchange.channel, message.data));
      else if (message.kind === 'lost') exchange.lost();
      else exchange[message.kind]?.(unpack(message.data));
    } catch (error) {
      this.log.reason(`Answer on ${exchange.channel}`, error)();
    }
  }

  private reset(window: WindowId): void {
    this.early = this.early.filter(({ sender }) => sender !== window);
    const callbacks = this.resets.get(window);
    this.resets.delete(window);
    for (const callback of callbacks ?? []) {
      try {
        callback();
      } catch (error) {
        this.log.reason(`Clean-up after window ${window}`, error)();
      }
    }
  }

  private ask(target: Target, channel: string, args: readonly unknown[], exchange: Exchange): number {
    const id = this.nextId++;
    this.asked.set(id, exchange);
    this.post({ kind: 'ask', target, id, channel, args: pack(args) });
    return id;
  }

  private senderOf(message: Message): Sender {
    const senderId = message.sender!;
    return { senderId, reply: (channel, ...args) => this.send(senderId, channel, ...args) };
  }

  private keep(message: Message & (Notice | Ask)): void {
    if (this.early.push(message) <= maxEarly) return;
    const oldest = this.early.shift()!;
    this.log.w(`Nobody listens on ${oldest.channel}`)();
    if (oldest.kind !== 'ask') return;
    const data = errorToJson(`Nobody answers on ${oldest.channel}`);
    this.post({ kind: 'failed', target: oldest.sender!, id: oldest.id, data });
  }

  /** In the next microtask: a service registers all its members first, so that their order is kept. */
  private deliverEarly(): void {
    if (!this.early.length) return;
    queueMicrotask(() => {
      const early = this.early;
      this.early = [];
      for (const message of early) this.receive(message);
    });
  }
}

const argsOf = ({ args }: Notice | Ask) => unpack(args) as unknown[];
const exchangeKey = (sender: Target, id: number) => `${sender}:${id}`;
