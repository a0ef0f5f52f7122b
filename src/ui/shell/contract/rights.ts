import type { UserRight } from '../../../api/messages/roles';
import type { IDataEvent } from '../../../foundation/contract/events';
import { dataEvent, describeService, local } from '../../../foundation/contract/messaging';

/** What the logged-in user may do. */
export abstract class RightsService {
  /** True as soon as the rights are known. */
  abstract readonly onInitDone: IDataEvent<boolean>;
  abstract readonly onRights: IDataEvent<ReadonlySet<UserRight>>;
  abstract hasRight(right: UserRight): boolean;
}

export const rightsDescription = describeService(RightsService, 'rights', {
  onInitDone: dataEvent(),
  onRights: dataEvent(),
  hasRight: local((client) => (right) => !!client.onRights.value?.has(right)),
});
