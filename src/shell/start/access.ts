import {
  distinctUntilChanged,
  EMPTY,
  filter,
  map,
  type Observable,
  type Subscription,
  switchMap,
} from 'rxjs';
import { UserClientService } from '#api/clients/entities';
import { type ApiClientService, type ApiConnectionStatus, askAgain } from '#api/contract/api-client';
import { DaoQueryRequest } from '#api/contract/entities';
import type { UserRight } from '#api/messages/roles';
import { UserRequest } from '#api/messages/user-administration';
import { User } from '#api/messages/users';
import { DataEventDispatcher, type Remover } from '#foundation/contract/events';
import { getLogger } from '#foundation/contract/logging';
import { compareVersions } from '#foundation/format/versions';
import { AccessCheckerService } from '#ui/frame/contract/access-checker';
import { RightsService } from '#ui/frame/contract/rights';

const log = getLogger('RightsService');

function observeOwnUser(api: ApiClientService): Observable<User> {
  const users = new UserClientService(api);
  const read = (userId: number) =>
    api.permanentSubscription(() =>
      users.observeQuery(
        DaoQueryRequest.of({
          ids: [userId],
          request: UserRequest.of({ filterForOwnUser: true }),
          maxResults: 1,
        }),
      ),
    );
  return api.onConnectionStatus.observe().pipe(
    map(({ loggedIn, userId }) => (loggedIn && userId) || 0),
    distinctUntilChanged(),
    switchMap((userId) => (userId ? read(userId) : EMPTY)),
    map(({ full }): unknown => full?.[0]),
    filter((user) => user instanceof User),
  );
}

/** Takes the rights from the connection, which tells them anew in every session. */
export class RightsServiceImpl extends RightsService {
  readonly onInitDone = new DataEventDispatcher(false);
  readonly onRights = new DataEventDispatcher<ReadonlySet<UserRight>>();
  readonly onUser = new DataEventDispatcher<User>();

  private readonly remove: Remover;
  private readonly user: Subscription;

  constructor(api: ApiClientService) {
    super();
    this.remove = api.onConnectionStatus.on(({ loggedIn, userRights = [] }) => {
      if (!loggedIn) return;
      this.onRights.triggerIfChanged(new Set(userRights as UserRight[]));
      this.onInitDone.triggerIfChanged(true);
    });
    this.user = observeOwnUser(api)
      .pipe(askAgain((error) => log.reason("The user's record cannot be read", error)()))
      .subscribe((user) => this.onUser.triggerIfChanged(user));
  }

  destroy(): void {
    this.remove();
    this.user.unsubscribe();
  }

  hasRight(right: UserRight): boolean {
    return !!this.onRights.value?.has(right);
  }
}

export class AccessCheckerServiceImpl extends AccessCheckerService {
  readonly onReady = new DataEventDispatcher(false);
  readonly destroy: Remover;
  private server: Pick<ApiConnectionStatus, 'features' | 'serverApiVersion'> = {};

  constructor(api: ApiClientService) {
    super();
    this.destroy = api.onConnectionStatus.on((status) => {
      if (!status.serverApiVersion) return;
      this.server = status;
      this.onReady.triggerIfChanged(true);
    });
  }

  isEnabled(feature: string | { readonly name: string }): boolean {
    return !!this.server.features?.includes(typeof feature === 'string' ? feature : feature.name);
  }

  hasMinApiVersion(version: string): boolean {
    const { serverApiVersion } = this.server;
    return !!serverApiVersion && compareVersions(serverApiVersion, version) >= 0;
  }
}
