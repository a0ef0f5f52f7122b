/** Dial plans, the blocks of numbers that a provider has given to a company, and lists of numbers. */
import {
  bool,
  contents,
  date,
  entities,
  enumeration,
  Int64,
  id,
  int64,
  list,
  type MemberOf,
  Message,
  mapById,
  OptionalInt64,
  one,
  Text,
  text,
  unordered,
} from '../codec/fields';
import { Tenant } from './contacts';

/** Rules that rewrite dialled numbers or choose the line for them. */
export class Dialplan extends Message {
  static override className = 'Dialplan';

  id = int64('id', 2);
  companyId = int64('companyId', 3);
  name = text('name', 4);
  description = text('description', 5);
  parentDialplans = list(ParentDialplan, 'parentDialplans', 6);
  parentsFirst = bool('parentsFirst', 7);
  continueAfterParent = bool('continueAfterParent', 8, true);
  quickAssign = bool('quickAssign', 9);
}

export class ParentDialplan extends Message {
  static override className = 'ParentDialplan';

  parentId = int64('parentId', 2);
}

export class DialplanDetails extends Message {
  static override className = 'DialplanDetails';
  static override wireOrder = [2, 3, 5, 4];

  dialplan = one(Dialplan, 'dialplan', 2);
  /** What uses the plan: texts by id, not all of them when there are more. */
  usages = mapById(Text, 'usages', 3);
  moreUsages = bool('moreUsages', 4);
  serializedId = id('serializedId', 5);

  get id() {
    return this.serializedId;
  }
}

export class DialplanRequest extends Message {
  static override className = 'DialplanRequest';
  static override wireOrder = [4, 3, 2];

  dialplanIds = list(Int64, 'dialplanIds', 2);
  tenantId = int64('tenantId', 3);
  companyId = int64('companyId', 4);
}

/** One rule: what it matches, what becomes of the number, and which line takes the call. */
export class DialplanEntry extends Message {
  static override className = 'DialplanEntry';

  id = int64('id', 2);
  dialplanId = int64('dialplanId', 3);
  plaintextDestinations = text('plaintextDestinations', 4);
  destinations = unordered(Text, 'destinations', 5);
  finished = bool('finished', 6);
  longest = bool('longest', 7);
  matches = text('matches', 8);
  replace = text('replace', 9);
  description = text('description', 10);
  routeViaId = int64('routeViaId', 11);
}

export class DialplanEntryRequest extends Message {
  static override className = 'DialplanEntryRequest';
  static override tag = { di: 'DialplanEntryRequest' };

  dialplanId = int64('dialplanId', 2);
}

/** Numbers that the provider has given to a company. */
export class NumberBlock extends Message {
  static override className = 'NumberBlock';

  id = int64('id', 2);
  companyId = int64('co', 3);
  /** One number on each line. */
  numberblock = text('nb', 4);
  destinations = unordered(Text, 'de', 5);
  /** Callers may show one of these numbers. */
  allowedAsPreferredId = bool('ap', 6, true);
  allowedAsNetworkProvidedNumber = bool('an', 7);
  targetInstance = text('ti', 8);
  providerName = text('pn', 9);
  accountId = text('ai', 10);
  comment = text('cm', 11);
  origin = text('og', 12);
  success = bool('su', 13);
  routeFrom = date('rf', 14);
  routeUntil = date('ru', 15);
  dontRoute = bool('dr', 16);
  outgoingRoutesIds = unordered(OptionalInt64, 'or', 17);
  locationId = int64('lo', 18);
}

export class NumberBlockDetails extends Message {
  static override className = 'NumberBlockDetails';
  static override wireOrder = [3, 4, 2, 5];

  numberBlock = one(NumberBlock, 'numberBlock', 2);
  showProviderFields = bool('showProviderFields', 3);
  showRoutingFields = bool('showRoutingFields', 4);
  serializedId = id('serializedId', 5);

  get id() {
    return this.serializedId;
  }
}

export class NumberBlockRow extends Message {
  static override className = 'NumberBlockRow';
  static override wireOrder = [2, 4, 3];

  numberBlock = one(NumberBlock, 'numberBlock', 2);
  tenant = one(Tenant, 'tenant', 3);
  serializedId = id('serializedId', 4);

  get id() {
    return this.serializedId;
  }
}

export class NumberBlockRequest extends Message {
  static override className = 'NumberBlockRequest';
  static override tag = { nb: 'NumberBlockRequest' };
  static override wireOrder = [3, 2];

  tenantId = int64('tenantId', 2);
  companyId = int64('companyId', 3);
}

/** Whether callers on the list are blocked or preferred. */
export type NumberListType = MemberOf<typeof NumberListType>;
export const NumberListType = enumeration('NumberListType', ['Block', 'Vip']);

/** Numbers with which lines turn callers away or prefer them. */
export class NumberList extends Message {
  static override className = 'NumberList';

  id = int64('id', 2);
  name = text('name', 3);
  tenantId = int64('tenantId', 4);
  companyId = int64('companyId', 5);
  personId = int64('personId', 6);
  numberListType = one(NumberListType, 'numberListType', 7, 'Block');
  parentsIds = unordered(OptionalInt64, 'parentsIds', 8);
  plaintextNumbers = text('plaintextNumbers', 9);
  numbers = unordered(Text, 'numbers', 10);
}

export class NumberListRequest extends Message {
  static override className = 'NumberListRequest';
  static override wireOrder = [3, 5, 4, 6, 2];

  numberListId = int64('numberListId', 2);
  numberListType = one(NumberListType, 'numberListType', 3);
  tenantId = int64('tenantId', 4);
  companyId = int64('companyId', 5);
  personId = int64('personId', 6);
}

contents({
  1100: DialplanDetails,
  1101: DialplanRequest,
  1102: DialplanEntryRequest,
  1103: NumberBlockDetails,
  1104: NumberBlockRow,
  1105: NumberBlockRequest,
  1106: NumberListRequest,
});

entities({ 1125: Dialplan, 1126: DialplanEntry, 1127: NumberBlock, 1128: NumberList });
