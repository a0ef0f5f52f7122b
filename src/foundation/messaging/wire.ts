import { type ErrorRecord, errorToJson } from '../contract/errors';
import type { Target, WindowId } from '../contract/windows';
import type { Packed } from './pack';

/** What goes through a port; `sender` is written by the host and by nobody else. */
export type Message = { sender?: Target } & (Notice | Ask | Stop | Answer | FromHost);

export interface Notice {
  readonly kind: 'send';
  readonly target: Target;
  readonly channel: string;
  readonly args: Packed;
}

/** Opens an exchange under an id of the asking page; the host knows its two ends until it is over. */
export interface Ask {
  readonly kind: 'ask';
  readonly target: Target;
  readonly id: number;
  readonly channel: string;
  readonly args: Packed;
}

/** The asking page wants no more answers. */
export interface Stop {
  readonly kind: 'stop';
  readonly id: number;
}

/** `next` is one of several values; the others end the exchange. */
export type Answer = { readonly target: Target; readonly id: number } & (
  | { readonly kind: 'next' | 'done'; readonly data: Packed }
  | { readonly kind: 'failed'; readonly data: ErrorRecord }
);

export type FromHost =
  /** The page that was asked has gone; another may take its place. */
  | { readonly kind: 'lost'; readonly id: number }
  /** A page closed, crashed or starts anew. */
  | { readonly kind: 'reset'; readonly window: WindowId }
  /** The host knows this window: from now on broadcasts reach it. */
  | { readonly kind: 'ready' };

/** Goes out in place of an answer that cannot be copied; there is none when not even a text got through. */
export function failureInstead(message: Message, error: unknown): Message | undefined {
  if (message.kind !== 'done' && message.kind !== 'failed') return undefined;
  if (message.kind === 'failed' && typeof message.data.err === 'string') return undefined;
  return { kind: 'failed', target: message.target, id: message.id, data: errorToJson(`${error}`) };
}

/** Collects what is sent in one go, as each crossing of a port costs more than what it carries. */
export class Outbox {
  private batch: Message[] = [];

  constructor(
    private readonly post: (batch: Message[]) => void,
    private readonly onRefused: (message: Message, error: unknown) => void,
  ) {}

  add(message: Message): void {
    if (this.batch.push(message) === 1) queueMicrotask(() => this.flush());
  }

  private flush(): void {
    const batch = this.batch;
    this.batch = [];
    try {
      this.post(batch);
    } catch {
      // A value that cannot be copied must not take its neighbours along.
      for (const message of batch) this.postAlone(message);
    }
  }

  private postAlone(message: Message): void {
    try {
      this.post([message]);
    } catch (error) {
      this.onRefused(message, error);
    }
  }
}
