import { type Clock, systemClock } from '#foundation/clock';
import { Cancel, Query, type QueryMessage, Response } from '../contract/envelope';
import type { EntityId } from '../contract/messages';
import type { Answer } from './api-client-error';

/** Answers one path in place of the server, in development builds. */
export interface TestDataProvider {
  send(query: Query, answer: (message: Answer) => void): void;
  cancel(queryId: EntityId): void;
}

export class TestData {
  private readonly byPath = new Map<string, TestDataProvider>();
  private readonly byQuery = new Map<EntityId, TestDataProvider>();

  addTestdataProvider(path: string, provider: TestDataProvider): void {
    if (!path.trim()) throw new Error('Test data provider without path');
    if (this.byPath.has(path)) throw new Error(`Test data provider path already registered: ${path}`);
    this.byPath.set(path, provider);
  }

  /** Takes a query that is answered here; everything else, cancels too, goes to the server. */
  take(message: QueryMessage, answer: (message: Answer) => void): boolean {
    const { queryId = '' } = message;
    if (message instanceof Cancel) {
      this.byQuery.get(queryId)?.cancel(queryId);
      this.byQuery.delete(queryId);
    }
    const provider = message instanceof Query ? this.byPath.get(message.path ?? '') : undefined;
    if (!provider) return false;
    this.byQuery.set(queryId, provider);
    provider.send(message as Query, answer);
    return true;
  }

  /** The session is over, and all queries with it. */
  reset(): void {
    for (const [queryId, provider] of this.byQuery) provider.cancel(queryId);
    this.byQuery.clear();
  }
}

/** Tells the time as often as the query asks for, in milliseconds. */
export class ClockQueryHandler implements TestDataProvider {
  private readonly timers = new Map<EntityId, () => void>();

  constructor(private readonly clock: Clock = systemClock) {}

  send({ queryId = '', content }: Query, answer: (message: Answer) => void): void {
    const tick = () => {
      this.timers.set(queryId, this.clock.after(Number(content), tick));
      const minutesAndSeconds = new Date(this.clock.now()).toTimeString().slice(3, 8);
      const time = `00:${minutesAndSeconds}.000`;
      answer(Response.of({ queryId, content: time, status: 'Success', subscribed: true }));
    };
    this.timers.set(queryId, this.clock.after(Number(content), tick));
  }

  cancel(queryId: EntityId): void {
    this.timers.get(queryId)?.();
    this.timers.delete(queryId);
  }
}
