import { Observable, type Subscriber, type Subscription } from 'rxjs';
import type { VoipCallClientService } from '#api/clients/entities';
import { askAgain, type BidiObservable } from '#api/contract/api-client';
import {
  type CustomCallCount,
  VoipCallRecentStatsRequest,
  type VoipCallRecentStatsResponse,
} from '#api/messages/call-statistics';
import type { Clock } from '#foundation/clock';
import { getLogger } from '#foundation/contract/logging';
import { localTimeZone, nextMidnight, periodOf, type TimeWindow } from '../model/time-window';
import type { Figures } from './figures';

const log = getLogger('RecentVoipCallStatsService');

/** Whose calls are counted: of lines that were called first or last, or of people on one line. */
export type Counted =
  | { readonly by: 'InitialTargetRoute' | 'LastTargetRoute' }
  | { readonly by: 'Person'; readonly routeId: number; readonly initial: boolean };

export interface RecentStatsQuery {
  readonly counted: Counted;
  readonly window: TimeWindow;
  readonly customCounts: readonly CustomCallCount[];
}

/** The figures of recent calls, kept current. All who ask alike share one subscription, however many ids they name. */
export class RecentVoipCallStatsService {
  private readonly groups = new Map<string, Group>();

  constructor(
    private readonly client: VoipCallClientService,
    private readonly clock: Clock,
  ) {}

  observe(id: number, query: RecentStatsQuery): Observable<Figures> {
    const { from, fromToday, to, toToday, timeZone } = query.window;
    const window = { from, fromToday, to, toToday, timeZone };
    const key = JSON.stringify([query.counted, window, query.customCounts]);
    return new Observable((subscriber) => {
      const group = this.groups.get(key) ?? new Group(this.client, { ...query, window }, this.clock);
      this.groups.set(key, group);
      group.add(id, subscriber);
      return () => {
        if (group.remove(id, subscriber)) this.groups.delete(key);
      };
    });
  }
}

class Group {
  private readonly subscribers = new Map<number, Set<Subscriber<Figures>>>();
  private readonly latest = new Map<number, Figures>();
  /** What the running subscription has been told. */
  private asked = new Set<number>();
  private stream?: BidiObservable<VoipCallRecentStatsResponse>;
  private running?: Subscription;
  private stopWaiting = () => {};
  private isPlanned = false;

  constructor(
    private readonly client: VoipCallClientService,
    private readonly query: RecentStatsQuery,
    private readonly clock: Clock,
  ) {}

  add(id: number, subscriber: Subscriber<Figures>): void {
    this.subscribers.set(id, (this.subscribers.get(id) ?? new Set()).add(subscriber));
    const known = this.latest.get(id);
    if (known) subscriber.next(known);
    this.plan();
  }

  /** Answers whether nobody is left. */
  remove(id: number, subscriber: Subscriber<Figures>): boolean {
    const others = this.subscribers.get(id);
    others?.delete(subscriber);
    if (others?.size) return false;
    this.subscribers.delete(id);
    this.latest.delete(id);
    if (this.subscribers.size) this.plan();
    else this.stop();
    return !this.subscribers.size;
  }

  /** A dashboard names hundreds of ids in a row; one message tells them all. */
  private plan(): void {
    if (this.isPlanned) return;
    this.isPlanned = true;
    queueMicrotask(() => {
      this.isPlanned = false;
      if (!this.subscribers.size) return;
      if (!this.running) return this.start();
      const before = this.asked;
      this.asked = new Set(this.subscribers.keys());
      const added = [...this.asked].filter((id) => !before.has(id));
      const removed = [...before].filter((id) => !this.asked.has(id));
      if (added.length || removed.length) this.stream?.send(this.request(added, removed));
    });
  }

  private start(): void {
    const { api } = this.client;
    this.running = api
      .permanentSubscription(() => {
        this.asked = new Set(this.subscribers.keys());
        this.stream = this.client.bidiObserveRecentStats(this.request(this.asked));
        return this.stream;
      })
      .pipe(askAgain((error) => log.reason('The figures of calls cannot be read', error)()))
      .subscribe(({ statsById }) => {
        for (const [id, figures] of statsById ?? []) this.publish(Number(id), figures);
      });
    // "Today" is a different day from then on.
    const midnight = nextMidnight(this.query.window, this.clock.now());
    this.stopWaiting = this.clock.after(midnight - this.clock.now(), () => {
      this.stop();
      this.start();
    });
  }

  private stop(): void {
    this.stopWaiting();
    this.running?.unsubscribe();
    this.running = undefined;
    this.stream = undefined;
  }

  private publish(id: number, figures: Figures): void {
    if (!this.subscribers.has(id)) return;
    this.latest.set(id, figures);
    for (const subscriber of this.subscribers.get(id) ?? []) subscriber.next(figures);
  }

  private request(added: Iterable<number>, removed: Iterable<number> = []): VoipCallRecentStatsRequest {
    const { counted, window, customCounts } = this.query;
    const { start, end } = periodOf(window, this.clock.now());
    const [on, off] = [[...added], [...removed]];
    return VoipCallRecentStatsRequest.of({
      fromStartDateTime: start,
      toStartDateTime: end,
      clientTimezone: window.timeZone ?? localTimeZone(),
      customCallCounts: [...customCounts],
      ...(counted.by === 'InitialTargetRoute' && {
        subscribeToInitialTargetRoute: on,
        unsubscribeFromInitialTargetRoute: off,
      }),
      ...(counted.by === 'LastTargetRoute' && {
        subscribeToLastTargetRoute: on,
        unsubscribeFromLastTargetRoute: off,
      }),
      ...(counted.by === 'Person' && {
        subscribeToLastInternalTalkingPerson: on,
        unsubscribeFromLastInternalTalkingPerson: off,
        [counted.initial ? 'initialTargetRouteId' : 'lastTargetRouteId']: counted.routeId,
      }),
    });
  }
}
