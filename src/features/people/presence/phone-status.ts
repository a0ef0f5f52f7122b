/*
 * Follows the phone statuses of persons, routes and devices, with one lasting request per kind
 * instead of one per observer. Observers register under an id; shortly afterwards the difference
 * to what is being watched goes to the server over the open request. Lists that come back pass a
 * timestamp check, are remembered and handed to the observers of their ids. If the request fails,
 * the next one asks for everything watched at that time.
 */
import { Observable, type Subscription } from 'rxjs';
import { EntitySubscription } from '#api/client/entity-subscription';
import type { PresenceClientService } from '#api/clients/functions';
import { askAgain, type BidiObservable } from '#api/contract/api-client';
import type { Data } from '#api/contract/messages';
import {
  type DevicePhoneStatusList,
  type DevicePhoneStatusUpdate,
  type PersonPhoneStatusList,
  type PersonPhoneStatusUpdate,
  PhoneStatusSubscribeQueryContent,
  type PhoneStatusUpdate,
  type RoutePhoneStatusList,
  type RoutePhoneStatusUpdate,
} from '#api/messages/phone-status';
import { type Clock, systemClock } from '#foundation/clock';
import { DataEventDispatcher } from '#foundation/contract/events';
import { getLogger } from '#foundation/contract/logging';

/** How long the server may take to tell the first status of somebody. */
const firstStatusMsecs = 10_000;

/** Where the statuses of one kind come from. */
interface StatusSource<List, T> {
  readonly typeName: string;
  open(watch: PhoneStatusSubscribeQueryContent): BidiObservable<List>;
  read(list: List): readonly T[] | undefined;
}

interface StatusList {
  /** The server's time. */
  readonly now: number;
}

/** What telephones are doing: one subscription at the server for all those that somebody here looks at. */
class EntityStatusService<T extends Data<PhoneStatusUpdate>, List extends StatusList = StatusList> {
  /**
   * The latest status of each id, kept even when nobody watches it any more.
   */
  private readonly last = new Map<number, T>();
  private readonly observers = new Map<number, Set<EntitySubscription<T>>>();
  private readonly clockDelta = new DataEventDispatcher(0);
  /** How far the local clock is ahead of the server's. */
  readonly serverClockDelta = this.clockDelta.expose();

  /**
   * The open request, through which ids are added and removed. It is unset before the start and
   * after a failure.
   */
  private request?: BidiObservable<List>;
  private subscription?: Subscription;
  /**
   * The ids as of the last `watch`, which may lag behind `observers` by the 20 ms of the timer.
   */
  private watched = new Set<number>();
  private stopWaiting?: () => void;
  private readonly log;

  constructor(
    private readonly api: PresenceClientService['api'],
    private readonly source: StatusSource<List, T>,
    private readonly clock: Clock = systemClock,
  ) {
    this.log = getLogger(source.typeName);
  }

  observeStatus(id: number): Observable<T> {
    return new Observable((subscriber) => {
      const observer = new EntitySubscription<T>(subscriber, id, firstStatusMsecs, this.clock);
      const observers = this.observers.get(id) ?? new Set();
      this.observers.set(id, observers.add(observer));
      // A remembered status counts only while its id is watched; otherwise it may be out of date,
      // and the observer waits for a new one.
      const known = this.watched.has(id) && this.last.get(id);
      if (known) observer.trigger(known);
      this.watchSoon();

      let stopTimer = () => {};
      const check = () => {
        // Without a connection the starting point is infinity, so the time allowed is reckoned
        // from when the connection is ready. As long as no status was sent and no timeout is
        // found, the check repeats.
        const since = this.api.onConnectionReadySince.value ?? Number.POSITIVE_INFINITY;
        if (observer.isTimedOut(since)) subscriber.error(`No phone status for ${id}`);
        else if (!observer.lastSent) stopTimer = this.clock.after(firstStatusMsecs, check);
      };
      // One millisecond more than the limit given to the observer, so the limit has passed when
      // the check runs.
      if (!known) stopTimer = this.clock.after(firstStatusMsecs + 1, check);
      return () => {
        stopTimer();
        observers.delete(observer);
        if (!observers.size) this.observers.delete(id);
        this.watchSoon();
      };
    });
  }

  destroy(): void {
    this.stopWaiting?.();
    this.subscription?.unsubscribe();
  }

  /** Whoever scrolls through a list changes many at once. */
  private watchSoon(): void {
    this.stopWaiting ??= this.clock.after(20, () => {
      this.stopWaiting = undefined;
      this.watch();
    });
  }

  private watch(): void {
    const wanted = new Set(this.observers.keys());
    const added = [...wanted].filter((id) => !this.watched.has(id));
    const removed = [...this.watched].filter((id) => !wanted.has(id));
    // Has to be set before `start`, whose request reads it. If 1 and 2 were watched and 2 and 3
    // are wanted, an open request gets 3 to add and 1 to remove.
    this.watched = wanted;
    if (this.request) {
      if (added.length || removed.length) this.request.send(watchRequest(added, removed));
    } else if (wanted.size) this.start();
  }

  private start(): void {
    // Called anew for each attempt, so a repeated request carries the ids watched by then, not
    // those of the first start.
    const source = () => {
      const request = this.source.open(watchRequest([...this.watched]));
      this.request = request;
      return request;
    };
    // After a failure the earlier subscription may still be about to ask again; ending it keeps
    // two requests from running side by side.
    this.subscription?.unsubscribe();
    this.subscription = this.api
      .permanentSubscription(source)
      .pipe(
        askAgain((error) => {
          this.log.reason('The phone status cannot be followed', error)();
          // Whoever wants to see somebody else asks at once.
          this.request = undefined;
        }),
      )
      .subscribe((list) => this.receive(list));
  }

  private receive(list: List): void {
    // With the local clock at 10500 and the server at 10000 the difference is 500. A list without
    // a time above 0 leaves the last difference standing.
    if (list.now > 0) this.clockDelta.trigger(this.clock.now() - list.now);
    const updates = this.source.read(list) ?? [];
    // Equal timestamps pass, older ones are dropped; an id without a status yet is compared with
    // 0.
    const newer = updates.filter(({ id, timestamp }) => timestamp >= (this.last.get(id)?.timestamp ?? 0));
    for (const update of newer) {
      this.last.set(update.id, update);
      for (const observer of [...(this.observers.get(update.id) ?? [])]) observer.trigger(update);
    }
  }
}

const watchRequest = (added: readonly number[], removed: readonly number[] = []) =>
  PhoneStatusSubscribeQueryContent.of({
    subscribeIds: new Map(added.map((id) => [id, 0])),
    unsubscribeIds: [...removed],
  });

/**
 * The three services share the connection, but each has its own request, watched ids and clock
 * difference. Without a clock they use the system's.
 */
export function createPhoneStatuses(client: PresenceClientService, clock?: Clock) {
  const { api } = client;
  return {
    persons: new EntityStatusService<Data<PersonPhoneStatusUpdate>, PersonPhoneStatusList>(
      api,
      {
        typeName: 'PersonPhoneStatus',
        open: client.bidiObservePersonPhoneStatus,
        read: ({ phoneStatusUpdates }) => phoneStatusUpdates,
      },
      clock,
    ),
    routes: new EntityStatusService<Data<RoutePhoneStatusUpdate>, RoutePhoneStatusList>(
      api,
      {
        typeName: 'RoutePhoneStatus',
        open: client.bidiObserveRoutePhoneStatus,
        read: ({ routePhoneStatusUpdates }) => routePhoneStatusUpdates,
      },
      clock,
    ),
    devices: new EntityStatusService<Data<DevicePhoneStatusUpdate>, DevicePhoneStatusList>(
      api,
      {
        typeName: 'DevicePhoneStatus',
        open: client.bidiObserveDevicePhoneStatus,
        read: ({ devicePhoneStatusUpdates }) => devicePhoneStatusUpdates,
      },
      clock,
    ),
  };
}

export type PhoneStatuses = ReturnType<typeof createPhoneStatuses>;
