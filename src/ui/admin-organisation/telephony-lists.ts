import { telephonyApps } from '../admin-telephony/contract/apps';
import type { AnyEntity, SubList } from '../forms/contract/entity-screen';

/** Lines or devices that belong to whatever a form shows. */
export const telephonyList = (
  entityName: string,
  filter: (entity: AnyEntity) => object,
): readonly SubList[] =>
  telephonyApps
    .filter((app) => app.entityName === entityName)
    // Lines and accounts need more than their owner, phones don't.
    .map((list) => ({ list, filter, hideCreate: entityName !== 'AutoconfigDevice', pageSize: 5 }));
