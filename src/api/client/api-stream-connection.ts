import type { BidiSendResult, QueryCallback, QueryControl } from '../contract/api-client';
import {
  Cancel,
  ErrorMessage,
  type Query,
  type QueryContent,
  type QueryMessage,
  Response,
} from '../contract/envelope';
import type { EntityId } from '../contract/messages';
import { type Answer, fromErrorMessage, type RequestInfo } from './api-client-error';
import { expectIncompleteQuery } from './request-check';

/** What a stream needs of the session that carries it. */
export interface Outlet {
  readonly sendQueueFull: boolean;
  send(message: QueryMessage): void;
  /** The server sends nothing more for this stream. */
  remove(stream: ApiStreamConnection): void;
}

export const isLast = (message: Answer): boolean => !('last' in message) || message.last !== false;

/** One request from the caller's question to the last message about it. */
export class ApiStreamConnection implements QueryControl {
  private readonly followUps: QueryContent[];
  private complete: boolean;
  /** The caller was told the end, and hears nothing more. */
  private done = false;
  private subscribed = false;
  private outlet: Outlet | undefined;
  queryId: EntityId | undefined;

  constructor(
    readonly query: Query,
    followUps: readonly QueryContent[],
    private readonly request: RequestInfo,
    private readonly callback: QueryCallback,
  ) {
    this.complete = expectIncompleteQuery(query, ...followUps);
    this.followUps = [...followUps];
  }

  get ended(): boolean {
    return this.done;
  }

  start(queryId: EntityId, outlet: Outlet): void {
    this.queryId = queryId;
    this.outlet = outlet;
    this.send(this.query);
    this.sendFollowUps();
  }

  sendMessage(...messages: QueryContent[]): BidiSendResult | undefined {
    if (!messages.length) return undefined;
    const firstLast = messages.findIndex(isLast);
    if (this.complete || (firstLast >= 0 && firstLast < messages.length - 1)) return 'LastAlreadySent';
    if (this.done) return 'Closed';
    this.complete = firstLast >= 0;
    this.followUps.push(...messages);
    this.sendFollowUps();
    return 'Sent';
  }

  /** Called again whenever the queue to the server has room. */
  sendFollowUps(): void {
    while (!this.done && this.followUps.length && this.outlet && !this.outlet.sendQueueFull) {
      this.send(this.followUps.shift()!);
    }
  }

  cancel(): void {
    this.complete = true;
    if (this.done) return;
    this.done = true;
    // The stream stays known until the server has confirmed, as answers may be on their way.
    this.send(new Cancel());
    this.callback('Canceled');
  }

  /** Ends the request with a failure of the connection. */
  fail(error: string, msg?: string): void {
    this.receive(ErrorMessage.of({ queryId: this.queryId, error, msg }));
  }

  receive(message: Answer): void {
    if (message instanceof Response) this.subscribed = message.subscribed;
    const failed = message instanceof ErrorMessage || message instanceof Cancel;
    const ended = failed || (isLast(message) && !this.subscribed);
    if (ended) this.outlet?.remove(this);
    if (this.done) return;

    this.done = ended;
    if (failed) {
      const errorMessage = message instanceof ErrorMessage ? message : undefined;
      const error = fromErrorMessage(this.request, errorMessage, [message]);
      this.callback('Error', message, error);
    } else {
      this.callback(ended ? 'Done' : 'Subscribed', message);
    }
  }

  private send(message: QueryMessage): void {
    // A copy, because the caller may send the same message again elsewhere.
    const copy = message.deepCopy();
    copy.queryId = this.queryId;
    this.outlet?.send(copy);
  }
}
