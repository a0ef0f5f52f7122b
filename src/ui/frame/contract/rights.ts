import type { UserRight } from '#api/messages/roles';
import { User } from '#api/messages/users';
import type { IDataEvent } from '#foundation/contract/events';
import { copyOf, dataEvent, describeService, local } from '#foundation/contract/messaging';

/** What the logged-in user may do. */
export abstract class RightsService {
  /** True as soon as the rights are known. */
  abstract readonly onInitDone: IDataEvent<boolean>;
  abstract readonly onRights: IDataEvent<ReadonlySet<UserRight>>;
  abstract hasRight(right: UserRight): boolean;
  /** The user's own record, with the settings that the server keeps in it. */
  abstract readonly onUser: IDataEvent<User>;
}

export const rightsDescription = describeService(RightsService, 'rights', {
  onInitDone: dataEvent(),
  onRights: dataEvent(),
  onUser: dataEvent({ result: copyOf(User) }),
  hasRight: local((client) => (right) => !!client.onRights.value?.has(right)),
});
