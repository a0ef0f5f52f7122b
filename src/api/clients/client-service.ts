import type { Observable } from 'rxjs';
import type { ApiClientService, BidiObservable, Check } from '../contract/api-client';
import { type Content, QueryBuilder, QueryContentBuilder } from '../contract/envelope';

/** Base of the thin services that know the server's paths and what is answered there. */
export abstract class ClientService {
  /** Stands in log lines; written out, as bundlers rename classes. */
  abstract readonly name: string;

  constructor(readonly api: ApiClientService) {}

  // The ways in which an operation can ask. Each makes a member of a service from a path and a kind of answer.

  protected single<T>(path: string, check: Check<T>): (content: Content) => Promise<T> {
    return (content) => this.api.simplePromiseSingleResponse(check, QueryBuilder.query(path, content));
  }

  protected observed<T>(
    path: string,
    check: Check<T>,
  ): (...contents: [Content, ...Content[]]) => Observable<T> {
    return (first, ...more) => {
      const query = QueryBuilder.subscribe(path, first);
      const followUps = more.map((content) => QueryContentBuilder.contentChunk(content));
      query.last = !followUps.length;
      for (const last of followUps.slice(-1)) last.last = true;
      return this.api.simpleObserveSingleResponse(check, query, ...followUps);
    };
  }

  /** Open for contents that follow later. */
  protected bidirectional<T>(path: string, check: Check<T>): (content: Content) => BidiObservable<T> {
    return (content) => this.api.bidiObserveSingleResponse(check, QueryBuilder.subscribeStart(path, content));
  }
}
