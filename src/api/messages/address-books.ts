/** Address books, who may use them, and what can be done with all their contacts at once. */
import {
  bool,
  contents,
  date,
  entities,
  enumeration,
  id,
  int32,
  int64,
  list,
  type MemberOf,
  Message,
  one,
  text,
} from '../codec/fields';
import { Company, Person, Tenant } from './contacts';
import { EntityDisplay } from './data-access';

export class AddressBook extends Message {
  static override className = 'AddressBook';
  static override wireOrder = [7, 4, 5, 2, 6, 3, 8];

  id = int64('id', 2);
  userId = int64('userId', 3);
  name = text('name', 4);
  description = text('description', 5);
  /** Its owner's alone. */
  priv = bool('priv', 6);
  accessControl = one(AccessControl, 'accessControl', 7);
  contactNumberPrefix = text('contactNumberPrefix', 8);
}

export class AccessControl extends Message {
  static override className = 'AccessControl';
  static override wireOrder = [4, 2, 3];

  id = int64('id', 2);
  accessRights = list(AccessControlAccessRight, 'accessRights', 3);
  effectiveAccessRights = list(AccessControlAccessRight, 'effectiveAccessRights', 4);
}

/** What everyone, one group or one user may do. */
export class AccessControlAccessRight extends Message {
  static override className = 'AccessControlAccessRight';
  static override wireOrder = [5, 2, 6, 7, 3, 4];

  groupDetachedId = int64('groupDetachedId', 2);
  /** 4 to change, 8 to delete; together 12. */
  rightMask = int32('rightMask', 3);
  userDetachedId = int64('userDetachedId', 4);
  deny = bool('deny', 5);
  everyone = bool('everyone', 6);
  rightRead = bool('rightRead', 7);
}

export class AddressBookRow extends Message {
  static override className = 'AddressBookRow';
  static override wireOrder = [3, 4, 6, 2, 5];

  addressBook = one(AddressBook, 'addressBook', 2);
  person = one(Person, 'person', 3);
  company = one(Company, 'company', 4);
  tenant = one(Tenant, 'tenant', 5);
  serializedId = id('serializedId', 6);

  get id() {
    return this.serializedId;
  }
}

export class AddressBookRequest extends Message {
  static override className = 'AddressBookRequest';

  tenantId = int64('tenantId', 2);
  companyId = int64('companyId', 3);
  personId = int64('personId', 4);
  priv = bool('priv', 5);
}

export type AddressBookAction = MemberOf<typeof AddressBookAction>;
export const AddressBookAction = enumeration('AddressBookAction', [
  'Info',
  'DeleteContacts',
  'DeleteContactsInfo',
]);

/** Begins to delete contacts, tells how many there would be, or how far it has got. */
export class AddressBookActionRequest extends Message {
  static override className = 'AddressBookActionRequest';

  addressBookId = int64('addressBookId', 2);
  action = one(AddressBookAction, 'action', 3);
  /** In milliseconds; the progress holds a date. */
  deleteOlderThan = int64('deleteOlderThan', 4);
}

export class AddressBookInfoResponse extends Message {
  static override className = 'AddressBookInfoResponse';

  deleteProgress = one(AddressBookDeleteProgress, 'dp', 2);
  deleteScheduledOrRunning = bool('dsr', 3);
  importProgress = one(AddressBookImportProgress, 'ip', 4);
  importScheduledOrRunning = bool('isr', 5);
  referenced = list(EntityDisplay, 'ed', 6);
}

export class AddressBookDeleteProgress extends Message {
  static override className = 'AddressBookDeleteProgress';

  personCount = int32('pc', 2);
  personsDeletedCount = int32('pcd', 3);
  personsCompletionEstimationDate = date('pced', 4);
  companyCount = int32('cc', 5);
  companiesDeletedCount = int32('cdc', 6);
  companiesCompletionEstimationDate = date('cced', 7);
  completionPercentage = int32('cp', 8);
  deleteOlderThan = date('dot', 9);
  finishedDate = date('fd', 10);
  startDate = date('sd', 11);
  error = bool('err', 12);
  errorMsg = text('errM', 13);
  userId = int64('uId', 14);
}

export class AddressBookImportProgress extends Message {
  static override className = 'AddressBookImportProgress';

  startDate = date('startDate', 2);
  finishedDate = date('finishedDate', 3);
  companiesImportedCount = int32('companiesImportedCount', 4);
  personsImportedCount = int32('personsImportedCount', 5);
  nightly = bool('nightly', 6);
  userId = int64('userId', 7);
}

export class AddressBookDeleteInfoResponse extends Message {
  static override className = 'AddressBookDeleteInfoResponse';

  companies = int32('companies', 2);
  persons = int32('persons', 3);
}

contents({
  820: AddressBookRow,
  821: AddressBookRequest,
  822: AddressBookActionRequest,
  823: AddressBookInfoResponse,
  824: AddressBookDeleteProgress,
  825: AddressBookDeleteInfoResponse,
});

entities({ 845: AddressBook });
