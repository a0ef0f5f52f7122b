/*
 * Keeps one presence per id and follows the status of ids that have observers and are not listed.
 * Statuses flow through `change`, which stores a presence and reports it to the owner; observers
 * hear of it only when the owner calls `deliver`. Every observer that comes or goes runs `update`,
 * which adjusts the subscriptions and collects missing names for one joint request.
 */
import { Observable, type Subscriber, type Subscription } from 'rxjs';
import { askAgain } from '#api/contract/api-client';
import type { Clock } from '#foundation/clock';
import { EqualityHelper } from '#foundation/contract/equality';
import { getLogger } from '#foundation/contract/logging';

const firstDelay = 100;
/**
 * Each failure multiplies the pause by four up to this limit: 100, 400, 1600, 6400, 25600, then
 * 60000 ms.
 */
const longestDelay = 60_000;

export interface EntityPresenceOptions<P, Status> {
  readonly clock: Clock;
  create(id: number): P;
  observeStatus(id: number): Observable<Status>;
  withStatus(presence: P, status: Status): P;
  /** Its status comes anyway, and its name is known. */
  isListed(id: number): boolean;
  isNamed(id: number): boolean;
  /** Enters the names of all of them; fails when the server does. */
  requestNames(ids: readonly number[]): Promise<void>;
  onChange(presence: P): void;
}

/** Lines or telephones: follows those that somebody looks at, and finds out what they are called. */
export class EntityPresences<P, Status> {
  private readonly presences = new Map<number, P>();
  private readonly observers = new Map<number, Set<Subscriber<P>>>();
  private readonly statuses = new Map<number, Subscription>();
  private readonly unnamed = new Set<number>();
  /**
   * Ids whose names are being fetched or were fetched. Only a failed request takes them out again,
   * so a successful one is not repeated.
   */
  private readonly requested = new Set<number>();
  private stopTimer?: () => void;
  private readonly log;

  constructor(
    name: string,
    private readonly options: EntityPresenceOptions<P, Status>,
  ) {
    this.log = getLogger(name);
  }

  get(id: number): P | undefined {
    return this.presences.get(id);
  }

  /**
   * Ids of 0 or below are ignored. An unknown id is created first and is reported even if `change`
   * alters nothing; a known one is reported only if it differs.
   */
  change(id: number, change: (presence: P) => P): void {
    if (id <= 0) return;
    const known = this.presences.get(id);
    const now = change(known ?? this.options.create(id));
    if (known && EqualityHelper.equals(known, now)) return;
    this.presences.set(id, now);
    this.options.onChange(now);
  }

  observe(id: number): Observable<P> {
    return new Observable((subscriber) => {
      const observers = this.observers.get(id) ?? new Set();
      this.observers.set(id, observers.add(subscriber));
      const known = this.presences.get(id);
      if (known) subscriber.next(known);
      this.update();
      return () => {
        observers.delete(subscriber);
        if (!observers.size) this.observers.delete(id);
        this.update();
      };
    });
  }

  deliver(id: number, presence: P): void {
    // Walks over a copy, because an observer may unsubscribe while it is being served.
    for (const observer of [...(this.observers.get(id) ?? [])]) observer.next(presence);
  }

  /** Follows exactly those that are looked at and that no list brings. */
  update(delay = firstDelay): void {
    const wanted = [...this.observers.keys()].filter((id) => id > 0 && !this.options.isListed(id));
    followExactly(this.statuses, wanted, (id) =>
      this.options
        .observeStatus(id)
        .pipe(
          askAgain((error) =>
            this.log.reason(`Observe the phone status of ${id}`, error, { logNonErrorAsWarn: true })(),
          ),
        )
        .subscribe((status) => this.change(id, (presence) => this.options.withStatus(presence, status))),
    );
    for (const id of wanted) {
      if (!this.options.isNamed(id) && !this.requested.has(id)) this.unnamed.add(id);
    }
    if (this.unnamed.size)
      this.stopTimer ??= this.options.clock.after(delay, () => void this.findNames(delay));
  }

  destroy(): void {
    this.stopTimer?.();
    followExactly(this.statuses, [], () => undefined as never);
  }

  private async findNames(delay: number): Promise<void> {
    // Cleared before the request, so that ids wanted while it runs can start a timer of their own.
    this.stopTimer = undefined;
    const ids = [...this.unnamed];
    this.unnamed.clear();
    for (const id of ids) this.requested.add(id);
    try {
      await this.options.requestNames(ids);
    } catch (error) {
      // Must come before `update`, which skips requested ids. Only those still looked at are then
      // asked for again.
      for (const id of ids) this.requested.delete(id);
      const pause = Math.min(delay * 4, longestDelay);
      this.log.reason(`Requerying names, delay by ${pause} ms`, error)();
      this.update(pause);
    }
  }
}

/** Keeps one subscription for each of the keys, and none besides. */
export function followExactly<K>(
  running: Map<K, Subscription>,
  wanted: readonly K[],
  follow: (key: K) => Subscription,
): void {
  // The set drops duplicates. With 1 and 2 running and 2, 3, 3 wanted, 1 is unsubscribed, 2 goes
  // on untouched and 3 is followed once.
  const keys = new Set(wanted);
  for (const [key, subscription] of [...running]) {
    if (keys.has(key)) continue;
    running.delete(key);
    subscription.unsubscribe();
  }
  for (const key of keys) if (!running.has(key)) running.set(key, follow(key));
}
