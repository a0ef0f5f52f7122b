import { defer, type Observable, repeat, retry, throwError, timer } from 'rxjs';
import {
  ApiClientService,
  type BidiObservable,
  type Check,
  type Chunk,
  type QueryAggregateCallback,
  type QueryCallback,
  type QueryControl,
} from '../contract/api-client';
import type { ApiClientErrorType } from '../contract/api-client-error';
import { type Query, QueryContent } from '../contract/envelope';
import { type Answer, ApiClientError, apiClientError, type RequestInfo } from './api-client-error';
import { isLast } from './api-stream-connection';
import { bidiObservable } from './bidi-observable';
import { expectCompleteQuery, expectIncompleteQuery } from './request-check';
import { ApiRequestTracer } from './request-tracer';

/** All ways to ask the server, made of the one that hands over single messages. */
export abstract class ApiClient extends ApiClientService {
  executeQueryAggregate(
    callback: QueryAggregateCallback,
    query: Query,
    ...more: QueryContent[]
  ): QueryControl {
    let batch: Answer[] = [];
    const collect: QueryCallback = (status, message, error) => {
      if (message) batch.push(message);
      if (status === 'Subscribed' && message && !isLast(message)) return;
      const messages = batch;
      batch = [];
      callback(status, status === 'Canceled' ? [] : messages, error);
    };
    return this.executeQuery(collect, query, ...more);
  }

  simplePromiseSingleResponse<T>(check: Check<T>, query: Query, ...more: QueryContent[]): Promise<T> {
    return this.ask(check, true, query, more).then(([content]) => content as T);
  }

  simplePromiseAggregate<T>(check: Check<T>, query: Query, ...more: QueryContent[]): Promise<T[]> {
    return this.ask(check, false, query, more);
  }

  simpleObserveSingleResponse<T>(check: Check<T>, query: Query, ...more: QueryContent[]): Observable<T> {
    return this.observe(check, query, more, false, ([content]) => content as T);
  }

  simpleObserve<T>(check: Check<T>, query: Query, ...more: QueryContent[]): Observable<Chunk<T>> {
    return this.bidiObserve(check, query, ...more);
  }

  simpleObserveAggregate<T>(check: Check<T>, query: Query, ...more: QueryContent[]): Observable<T[]> {
    return this.bidiObserveAggregate(check, query, ...more);
  }

  bidiObserveSingleResponse<T>(check: Check<T>, query: Query): BidiObservable<T> {
    return this.observe(check, query, [], false, ([content]) => content as T);
  }

  bidiObserve<T>(check: Check<T>, query: Query, ...more: QueryContent[]): BidiObservable<Chunk<T>> {
    return this.observe(check, query, more, false, ([content], last) => ({ content: content as T, last }));
  }

  bidiObserveAggregate<T>(check: Check<T>, query: Query, ...more: QueryContent[]): BidiObservable<T[]> {
    return this.observe(check, query, more, true, (contents) => contents);
  }

  permanentSubscription<T>(source: () => Observable<T>): Observable<T> {
    return defer(source).pipe(
      retry({
        delay: (error: unknown) => {
          if (!(error instanceof ApiClientError) || !error.isConnectionFailure)
            return throwError(() => error);
          // A request made now waits for the next session; after other failures the connection needs a pause.
          return timer(error.type === 'Disconnect' ? 0 : retryPause);
        },
      }),
      repeat({ delay: () => this.onNewConnectionReady.observe() }),
    );
  }

  private ask<T>(check: Check<T>, singleResponse: boolean, query: Query, more: QueryContent[]): Promise<T[]> {
    expectCompleteQuery(query, ...more);
    if (query.subscribe) throw new Error('Subscribe not supported');
    const request = requestInfo(query);
    return new Promise((resolve, reject) => {
      const control = this.executeQueryAggregate(
        (status, messages, error) => {
          const failure =
            error ??
            apiClientError(request, messages, { failed: status !== 'Done', singleResponse }) ??
            refusal('UnexpectedMessages', request, messages, check);
          if (failure) reject(failure);
          else resolve(contentsOf(messages) as T[]);
          // Somebody who wants one answer must not keep a subscription.
          if (status === 'Subscribed') control.cancel();
        },
        query,
        ...more,
      );
    });
  }

  /** Emits message by message, or batch by batch. */
  private observe<T, R>(
    check: Check<T>,
    query: Query,
    more: QueryContent[],
    inBatches: boolean,
    convert: (contents: T[], last: boolean) => R,
  ): BidiObservable<R> {
    const request = requestInfo(query);
    return bidiObservable(expectIncompleteQuery(query, ...more), (subscriber) => {
      let expectResponse = true;
      const receive: QueryAggregateCallback = (status, messages, error) => {
        if (status === 'Canceled') return subscriber.complete();
        const failure =
          error ??
          apiClientError(request, messages, { failed: status === 'Error', expectResponse }) ??
          refusal('UnexpectedResponseContent', request, messages, check);
        if (failure) return subscriber.error(failure);
        expectResponse = isLast(messages.at(-1)!);
        subscriber.next(convert(contentsOf(messages) as T[], expectResponse));
        if (status !== 'Subscribed') subscriber.complete();
      };
      return inBatches
        ? this.executeQueryAggregate(receive, query, ...more)
        : this.executeQuery(
            (status, message, error) => receive(status, message ? [message] : [], error),
            query,
            ...more,
          );
    });
  }
}

const retryPause = 1000;

export function requestInfo(query: Query): RequestInfo {
  return { requestInfo: query.path, requestInfoStack: ApiRequestTracer.apiRequestStackTrace() };
}

const contentsOf = (messages: readonly Answer[]): unknown[] =>
  messages.map((message) => (message instanceof QueryContent ? message.content : undefined));

function refusal<T>(
  type: ApiClientErrorType,
  request: RequestInfo,
  messages: readonly Answer[],
  check: Check<T>,
): ApiClientError | undefined {
  const accepted = contentsOf(messages).every((content) => check(content));
  return accepted ? undefined : new ApiClientError(type, { ...request, messages });
}
