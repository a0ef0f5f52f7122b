/**
 * Devices, dial plans and numbers in the administration: rows of lists, details of forms, filters and
 * actions.
 */
import {
  bool,
  contents,
  date,
  entities,
  field,
  Int64,
  id,
  int64,
  list,
  Message,
  mapById,
  mapByNumber,
  OptionalInt64,
  one,
  Scalar,
  Text,
  text,
  unordered,
} from '../codec/fields';
import { Company, Person, Tenant } from './contacts';
import { Device } from './devices';
import { DeviceRequestMode, NumberListType } from './documents';

export class DeviceRow extends Message {
  static override className = 'DeviceRow';
  static override wireOrder = [5, 4, 3, 6, 7, 2];

  device = one(Device, 'device', 2);
  company = one(Company, 'company', 3);
  person = one(Person, 'person', 4);
  routesIds = unordered(Int64, 'routesIds', 5);
  teamsIds = unordered(Int64, 'teamsIds', 6);
  serializedId = id('serializedId', 7);

  get id() {
    return this.serializedId;
  }
}

export class DeviceDetails extends Message {
  static override className = 'DeviceDetails';

  device = one(Device, 'de', 2);
  routeIds = list(OptionalInt64, 'rIds', 3);
  routeIdsViaTeams = list(OptionalInt64, 'rtIds', 4);
  autoconfigDeviceIds = list(OptionalInt64, 'adIds', 5);
  outgoingRouteId = int64('orId', 6);
  subscriptionDisplayString = text('sds', 7);
  fromIdentityNormalized = text('fin', 8);
  /** The server sends a text or a flag. */
  dialogOnlyBindings = field(Scalar, 'dob', 9);
  answeringMachineRouteIds = list(OptionalInt64, 'amrIds', 10);
  /** The server's own, among which an account chooses its local address. */
  sipListenAddresses = list(Text, 'sla', 11);
  forceFailoverAllowed = bool('ffa', 12);
  reregisterAllowed = bool('rra', 13);
  deviceWithoutUser = bool('wou', 14);
  deviceWithBannedUser = bool('wbu', 15);
  enableAppAccounts = bool('sad', 16);
  enableMobileAppAccounts = bool('mad', 17);
  fullDisplay = text('fullDisplay', 18);
  serializedId = id('serializedId', 19);

  get id() {
    return this.serializedId;
  }
}

/** The ids of devices by what to do to them; one action at a time. */
export class DeviceDetailsActionRequest extends Message {
  static override className = 'DeviceDetailsActionRequest';
  static override tag = { dr: 'DeviceActionRequest' };

  mode = one(DeviceRequestMode, 'mo', 2);
  unregisterAllBindings = list(Int64, 'ur', 3);
  resendMwi = list(Int64, 'rw', 4);
  deleteAnnouncement = list(Int64, 'da', 5);
  markAllRead = list(Int64, 'mr', 6);
  deleteMessages = list(Int64, 'dm', 7);
  reregister = list(Int64, 'rr', 8);
  forceFailover = list(Int64, 'ff', 9);
}

/** The reason of a failure by device, as a translation key; blank is a success. */
export class DeviceDetailsActionResponse extends Message {
  static override className = 'DeviceDetailsActionResponse';
  static override tag = { dr: 'DeviceDetailsActionResponse' };

  mode = one(DeviceRequestMode, 'mo', 2);
  unregisterAllBindings = mapByNumber(Text, 'ur', 3);
  resendMwi = mapByNumber(Text, 'rw', 4);
  deleteAnnouncement = mapByNumber(Text, 'da', 5);
  markAllRead = mapByNumber(Text, 'mr', 6);
  deleteMessages = mapByNumber(Text, 'dm', 7);
  reregister = mapByNumber(Text, 'rr', 8);
  forceFailover = mapByNumber(Text, 'ff', 9);
}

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

export class NumberListRequest extends Message {
  static override className = 'NumberListRequest';
  static override wireOrder = [3, 5, 4, 6, 2];

  numberListId = int64('numberListId', 2);
  numberListType = one(NumberListType, 'numberListType', 3);
  tenantId = int64('tenantId', 4);
  companyId = int64('companyId', 5);
  personId = int64('personId', 6);
}

export class ConferenceRoomProfileRequest extends Message {
  static override className = 'ConferenceRoomProfileRequest';
  static override wireOrder = [3, 2];

  tenantId = int64('tenantId', 2);
  companyId = int64('companyId', 3);
}

export class CallPositionAnnouncementRequest extends Message {
  static override className = 'CallPositionAnnouncementRequest';
  static override wireOrder = [4, 3];

  tenantId = int64('tenantId', 3);
  companyId = int64('companyId', 4);
}

export class CallPositionGroupRequest extends Message {
  static override className = 'CallPositionGroupRequest';
  static override wireOrder = [4, 3];

  tenantId = int64('tenantId', 3);
  companyId = int64('companyId', 4);
}

export class AutomaticCallbackRequestRequest extends Message {
  static override className = 'AutomaticCallbackRequestRequest';
  static override wireOrder = [3, 2];

  tenantId = int64('tenantId', 2);
  companyId = int64('companyId', 3);
}

contents({
  1020: DeviceDetails,
  1030: DeviceRow,
  1031: DialplanDetails,
  1032: NumberBlockDetails,
  1033: NumberBlockRow,
  1021: DeviceDetailsActionRequest,
  1022: DeviceDetailsActionResponse,
  1023: DialplanRequest,
  1024: NumberBlockRequest,
  1025: NumberListRequest,
  1026: ConferenceRoomProfileRequest,
  1027: CallPositionAnnouncementRequest,
  1028: CallPositionGroupRequest,
  1029: AutomaticCallbackRequestRequest,
});

entities({ 1045: Dialplan, 1046: NumberBlock });
