/*
 * Talks to a browser process over two of its stdio handles: commands go out through handle 3,
 * replies and events come in through handle 4. A session sends under its own id; the pipe numbers
 * the command and keeps its promise in `pending` until a reply with that number comes. Messages
 * without a number are events and go to the emitter kept in `sessions`. When the process exits or
 * a session is forgotten, the promises still waiting are rejected, so that callers don't hang.
 */
import type { ChildProcess } from 'node:child_process';
import { EventEmitter } from 'node:events';
import type { Readable, Writable } from 'node:stream';
import type { CDPSession } from 'playwright-core';

/** One page, or the browser itself, at the other end of the pipe. */
export type Session = Pick<CDPSession, 'send' | 'on' | 'once' | 'off'>;

interface Reply {
  readonly id?: number;
  readonly sessionId?: string;
  readonly method: string;
  readonly params: object;
  readonly result?: unknown;
  readonly error?: { readonly message: string };
}

interface Pending {
  readonly sessionId: string;
  readonly method: string;
  readonly resolve: (result: unknown) => void;
  readonly reject: (error: Error) => void;
}

/** The browser's debugging protocol: JSON texts, each ended by a zero byte, on two extra file handles. */
export class DebugPipe {
  closed = false;
  private lastId = 0;
  private readonly pending = new Map<number, Pending>();
  private readonly sessions = new Map<string, EventEmitter>();
  private readonly toBrowser: Writable;
  private unfinished: Buffer[] = [];

  constructor(process: ChildProcess) {
    this.toBrowser = process.stdio[3] as Writable;
    this.toBrowser.on('error', () => {}); // the exit below tells it better
    (process.stdio[4] as Readable).on('data', (data: Buffer) => this.read(data));
    process.once('exit', () => this.end());
  }

  /** Without an id, the session of the browser itself. */
  session(id = ''): Session {
    const events = new EventEmitter().setMaxListeners(0);
    // A second call with the same id replaces the emitter, and the earlier one hears no more
    // events.
    this.sessions.set(id, events);
    const send = (method: string, params?: object) => this.send(method, params, id);
    return Object.assign(events, { send }) as unknown as Session;
  }

  forget(sessionId: string): void {
    this.sessions.delete(sessionId);
    this.rejectPending('the page has closed', (pending) => pending.sessionId === sessionId);
  }

  private send(method: string, params: object = {}, sessionId: string): Promise<unknown> {
    if (this.closed) return Promise.reject(new Error(`${method}: the browser has ended`));
    const id = ++this.lastId;
    // For the browser itself the id is empty, and spreading an empty string adds no `sessionId` at
    // all.
    const message = { id, method, params, ...(sessionId && { sessionId }) };
    return new Promise((resolve, reject) => {
      this.pending.set(id, { sessionId, method, resolve, reject });
      this.toBrowser.write(`${JSON.stringify(message)}\0`);
    });
  }

  /**
   * A chunk may hold several messages or a piece of one. After 'ab', a chunk 'c\0d' yields 'abc'
   * and leaves 'd' waiting. Bytes are joined before they become text, so a character cut in two
   * between chunks survives.
   */
  private read(data: Buffer): void {
    let start = 0;
    for (let end = data.indexOf(0); end >= 0; end = data.indexOf(0, start)) {
      const text = Buffer.concat([...this.unfinished, data.subarray(start, end)]).toString();
      this.unfinished = [];
      start = end + 1;
      this.receive(JSON.parse(text));
    }
    if (start < data.length) this.unfinished.push(data.subarray(start));
  }

  private receive({ id, sessionId = '', method, params, result, error }: Reply): void {
    if (id === undefined) {
      const session = this.sessions.get(sessionId);
      session?.emit('event', { method, params });
      session?.emit(method, params);
      return;
    }
    // A reply that comes after `forget` finds no request, and the `?.` below drops it.
    const request = this.pending.get(id);
    this.pending.delete(id);
    if (error) request?.reject(new Error(`${request.method}: ${error.message}`));
    else request?.resolve(result);
  }

  private end(): void {
    this.closed = true;
    this.rejectPending('the browser has ended', () => true);
  }

  private rejectPending(reason: string, isMeant: (pending: Pending) => boolean): void {
    for (const [id, pending] of this.pending) {
      if (!isMeant(pending)) continue;
      this.pending.delete(id);
      pending.reject(new Error(`${pending.method}: ${reason}`));
    }
  }
}
