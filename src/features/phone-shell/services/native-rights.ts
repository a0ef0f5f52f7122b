import type { UserRight } from '#api/messages/roles';
import { User } from '#api/messages/users';
import { environment } from '#foundation/contract/client';
import { DataEventDispatcher, type IDataEvent, type Remover } from '#foundation/contract/events';
import { SemVerHelper } from '#foundation/contract/formats';
import { copyOf, dataEvent, describeService } from '#foundation/contract/messaging';
import { RightsService } from '#ui/frame/contract/rights';
import { listOf, optional, record, text } from '../bridge/records';

interface GroupIds {
  readonly userVisibleGroupIds?: readonly number[];
  readonly userMemberGroupIds?: readonly number[];
}

/** What the shell knows of the user whom it has logged in. */
abstract class RightsBridge {
  abstract readonly onRightsInternal: IDataEvent<{ readonly userRights: readonly string[] }>;
  abstract readonly onUser: IDataEvent<User>;
  abstract readonly serverApiVersionInternal: IDataEvent<string | undefined>;
  abstract readonly onStatus: IDataEvent<GroupIds>;
}

export const rightsBridgeDescription = describeService(RightsBridge, 'rightsBridge', {
  onRightsInternal: dataEvent({
    result: record<{ userRights: readonly string[] }>({ userRights: listOf(text) }),
  }),
  onUser: dataEvent({ result: copyOf(User) }),
  serverApiVersionInternal: dataEvent({ result: optional(text) }),
  onStatus: dataEvent(),
});

/** The server's numbers, as the login tells them elsewhere. */
const modes: Readonly<Record<string, number>> = { Default: 0, ToggleSimple: 10, LockedSimple: 20 };

/** The user's rights, where the shell holds the connection to the server. */
export class NativeRightsServiceBridge extends RightsService {
  readonly onInitDone = new DataEventDispatcher(false);
  readonly onRights = new DataEventDispatcher<ReadonlySet<UserRight>>(new Set());
  readonly onCustomClientRights = new DataEventDispatcher<ReadonlySet<string>>(new Set());
  readonly userUiMode = new DataEventDispatcher(-1);
  readonly onUser: IDataEvent<User>;
  userVisibleGroupIds?: ReadonlySet<number> = new Set();
  userMemberGroupIds?: ReadonlySet<number> = new Set();
  private readonly removers: readonly Remover[];

  constructor(private readonly bridge: RightsBridge) {
    super();
    this.onUser = bridge.onUser;
    if (!environment.production) this.onCustomClientRights.trigger(new Set(['Developer']));
    const setOf = (ids: readonly number[] | undefined) => ids && new Set(ids);
    this.removers = [
      bridge.onRightsInternal.on(({ userRights }) => {
        this.onRights.triggerIfChanged(new Set(userRights as readonly UserRight[]));
        this.onInitDone.triggerIfChanged(true);
      }),
      bridge.onStatus.on(({ userVisibleGroupIds, userMemberGroupIds }) => {
        this.userVisibleGroupIds = setOf(userVisibleGroupIds);
        this.userMemberGroupIds = setOf(userMemberGroupIds);
      }),
      bridge.onUser.on((user) => this.userUiMode.triggerIfChanged(modes[user.settings?.uiMode ?? ''] ?? -1)),
    ];
  }

  hasRight(right: UserRight): boolean {
    return !!this.onRights.value?.has(right);
  }

  /** Nothing, as long as one of the two is unknown. */
  serverApiVersionGreaterOrEqual(version: string | undefined): boolean | undefined {
    const { value } = this.bridge.serverApiVersionInternal;
    return value && version ? SemVerHelper.isGreaterOrEqual(value, version) : undefined;
  }

  destroy(): void {
    for (const remove of this.removers) remove();
  }
}
