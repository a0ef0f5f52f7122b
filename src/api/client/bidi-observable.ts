import { Observable, type Subscriber } from 'rxjs';
import type { BidiObservable, BidiSendResult, QueryControl } from '../contract/api-client';
import { type Content, type QueryContent, QueryContentBuilder } from '../contract/envelope';

/**
 * Runs a request for its one subscriber. What is sent before somebody subscribes follows the request;
 * `complete` tells that the request needs nothing more.
 */
export function bidiObservable<T>(
  complete: boolean,
  execute: (subscriber: Subscriber<T>) => QueryControl,
): BidiObservable<T> {
  const early: QueryContent[] = [];
  let control: QueryControl | undefined;
  let closed = false;
  let lastSent = complete;

  const observable = new Observable<T>((subscriber) => {
    if (control) throw new Error('this observable does not support subscribing twice');
    control = execute(subscriber);
    control.sendMessage(...early.splice(0));
    return () => {
      closed = true;
      control?.cancel();
    };
  });

  function send(content: Content, last = false): BidiSendResult {
    if (closed) return 'Closed';
    if (lastSent) return 'LastAlreadySent';
    lastSent = last;
    const message = last
      ? QueryContentBuilder.contentLast(content)
      : QueryContentBuilder.contentChunk(content);
    if (control) return control.sendMessage(message) ?? 'Sent';
    early.push(message);
    return 'Queued';
  }
  return Object.assign(observable, { send });
}
