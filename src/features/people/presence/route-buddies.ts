import type { Subscription } from 'rxjs';
import type { RouteBuddyListClientService } from '#api/clients/functions';
import { askAgain } from '#api/contract/api-client';
import type { Data } from '#api/contract/messages';
import { type RoutePhoneStatusUpdate } from '#api/messages/phone-status';
import { RouteBuddyListEntry, RouteBuddyListRequest, RouteBuddyListResponse } from '#api/messages/user-lists';
import { DataEventDispatcher, EventDispatcher } from '#foundation/contract/events';
import { getLogger } from '#foundation/contract/logging';
import type { LocalCacheService } from '../shared/local-cache-service';

const log = getLogger('RouteBuddies');

interface StoredList extends Pick<RouteBuddyListRequest, 'lastChange' | 'version'> {
  readonly entries: readonly RouteBuddyListEntry[];
}

const cacheKey = 'routeBuddyList';

/** The lines that the user keeps in the presence list, and what they are doing. */
export class RouteBuddies {
  private readonly entries = new Map<number, Data<RouteBuddyListEntry>>();
  private readonly list = new DataEventDispatcher<readonly Data<RouteBuddyListEntry>[]>();
  readonly onList = this.list.expose();
  private readonly status = new EventDispatcher<readonly Data<RoutePhoneStatusUpdate>[]>();
  readonly onPhoneStatusUpdate = this.status.expose();

  private known: Pick<RouteBuddyListRequest, 'lastChange' | 'version'> = new RouteBuddyListRequest();
  private readonly subscription: Subscription;

  constructor(
    client: RouteBuddyListClientService,
    userId: () => number,
    private readonly cache?: LocalCacheService,
  ) {
    const { lastChange, version, entries } =
      cache?.read<StoredList>(cacheKey, { entries: RouteBuddyListEntry }) ?? {};
    if (entries) {
      this.known = { lastChange: lastChange ?? -1, version };
      for (const entry of entries) this.entries.set(entry.routeId, entry);
      this.list.trigger(entries);
    }
    const source = () =>
      client.observeRouteBuddyList(
        RouteBuddyListRequest.of({ ...this.known, userId: userId(), subscribeForPresence: true }),
      );
    const refused = (error: unknown) => {
      log.reason('The lines of the presence list cannot be read', error)();
      // Nobody shall miss their colleagues because of that.
      if (!this.list.triggered) this.list.trigger([]);
    };
    this.subscription = client.api
      .permanentSubscription(source)
      .pipe(askAgain(refused))
      .subscribe(({ content }) => {
        if (content instanceof RouteBuddyListResponse) this.receive(content);
        else this.status.trigger(content.routePhoneStatusUpdates ?? []);
      });
  }

  destroy(): void {
    this.subscription.unsubscribe();
  }

  private receive({ reset, added, deleted, lastChangeVersion, version }: RouteBuddyListResponse): void {
    if (reset) this.entries.clear();
    for (const id of deleted ?? []) this.entries.delete(id);
    for (const entry of added ?? []) this.entries.set(entry.routeId, entry);
    this.known = { lastChange: lastChangeVersion, version };
    const entries = [...this.entries.values()];
    this.list.trigger(entries);
    this.cache?.write(cacheKey, { ...this.known, entries });
  }
}
