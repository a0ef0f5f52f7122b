import type { ApiClientService, ApiConnectionStatus } from '../../../api/contract/api-client';
import type { UserRight } from '../../../api/messages/roles';
import { DataEventDispatcher, type Remover } from '../../../foundation/contract/events';
import { compareVersions } from '../../../foundation/format/versions';
import { AccessCheckerService } from '../contract/access-checker';
import { RightsService } from '../contract/rights';

/** Takes the rights from the connection, which tells them anew in every session. */
export class RightsServiceImpl extends RightsService {
  readonly onInitDone = new DataEventDispatcher(false);
  readonly onRights = new DataEventDispatcher<ReadonlySet<UserRight>>();

  readonly destroy: Remover;

  constructor(api: ApiClientService) {
    super();
    this.destroy = api.onConnectionStatus.on(({ loggedIn, userRights = [] }) => {
      if (!loggedIn) return;
      this.onRights.triggerIfChanged(new Set(userRights as UserRight[]));
      this.onInitDone.triggerIfChanged(true);
    });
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
