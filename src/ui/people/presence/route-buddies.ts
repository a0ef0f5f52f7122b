import type { Subscription } from 'rxjs';
import type { RouteBuddyListClientService } from '../../../api/clients/functions';
import type { Data } from '../../../api/contract/messages';
import { type RoutePhoneStatusUpdate } from '../../../api/messages/phone-status';
import {
  type RouteBuddyListEntry,
  RouteBuddyListRequest,
  RouteBuddyListResponse,
} from '../../../api/messages/user-lists';
import { DataEventDispatcher, EventDispatcher } from '../../../foundation/contract/events';
import { getLogger } from '../../../foundation/contract/logging';

const log = getLogger('RouteBuddies');

/** The lines that the user keeps in the presence list, and what they are doing. */
export class RouteBuddies {
  private readonly entries = new Map<number, Data<RouteBuddyListEntry>>();
  private readonly list = new DataEventDispatcher<readonly Data<RouteBuddyListEntry>[]>();
  readonly onList = this.list.expose();
  private readonly status = new EventDispatcher<readonly Data<RoutePhoneStatusUpdate>[]>();
  readonly onPhoneStatusUpdate = this.status.expose();

  private known: Pick<RouteBuddyListRequest, 'lastChange' | 'version'> = new RouteBuddyListRequest();
  private readonly subscription: Subscription;

  constructor(client: RouteBuddyListClientService, userId: () => number) {
    const source = () =>
      client.observeRouteBuddyList(
        RouteBuddyListRequest.of({ ...this.known, userId: userId(), subscribeForPresence: true }),
      );
    this.subscription = client.api.permanentSubscription(source).subscribe({
      next: ({ content }) => {
        if (content instanceof RouteBuddyListResponse) this.receive(content);
        else this.status.trigger(content.routePhoneStatusUpdates ?? []);
      },
      error: (error) => {
        log.reason('The lines of the presence list cannot be read', error)();
        // Nobody shall miss their colleagues because of that.
        if (!this.list.triggered) this.list.trigger([]);
      },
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
    this.list.trigger([...this.entries.values()]);
  }
}
