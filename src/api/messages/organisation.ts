/** How a company is organised: groups, teams, divisions, locations and holidays. */
import { inUsedLanguage } from '#foundation/i18n/locale';
import {
  bool,
  contents,
  date,
  entities,
  Int64,
  id,
  int64,
  list,
  Message,
  map,
  mapByNumber,
  OptionalInt64,
  one,
  optionalBool,
  Text,
  text,
  unordered,
} from '../codec/fields';
import { Address, CallJournalSettings, Tenant } from './contacts';

/** Users who belong together. */
export class Group extends Message {
  static override className = 'Group';

  id = int64('id', 2);
  tenantId = int64('tenantId', 3);
  companyId = int64('companyId', 4);
  name = text('name', 5);
  description = text('description', 6);
  usersIds = unordered(OptionalInt64, 'usersIds', 7);
  callJournalReferenceOptions = text('callJournalReferenceOptions', 8);
  callJournalSettings = list(CallJournalSettings, 'cjs', 9);
  everyoneCanJoin = bool('everyoneCanJoin', 10);
  instantMessagingGroup = bool('instantMessagingGroup', 11);
}

export class GroupRequest extends Message {
  static override className = 'GroupRequest';
  static override tag = { gr: 'GroupRequest' };
  static override wireOrder = [3, 2, 5, 4];

  groupId = int64('groupId', 2);
  companyId = int64('companyId', 3);
  personId = int64('personId', 4);
  tenantId = int64('tenantId', 5);
}

/** Lets users join groups, or leave them. */
export class GroupActionRequest extends Message {
  static override className = 'GroupActionRequest';

  userIds = list(Int64, 'userIds', 2);
  groupIds = list(Int64, 'groupIds', 3);
  join = bool('join', 4);
}

export class GroupActionResponse extends Message {
  static override className = 'GroupActionResponse';

  userIds = mapByNumber(Text, 'userIds', 2);
  groupIds = mapByNumber(Text, 'groupIds', 3);
  join = mapByNumber(Text, 'join', 4);
}

/** Employees who share the calls to a line; whoever is at work books a device in. */
export class Team extends Message {
  static override className = 'Team';

  id = int64('id', 2);
  companyId = int64('co', 3);
  name = text('na', 4);
  description = text('des', 5);
  email = text('email', 6);
  voipTeam = bool('vt', 7);
  parallelRing = bool('pr', 8);
  /** Somebody always stays. */
  preventLastBookOut = bool('plb', 9);
  teamNumber = text('tno', 10);
  personsIds = unordered(OptionalInt64, 'ps', 11);
  divisionsIds = unordered(OptionalInt64, 'divs', 12);
  /** Those that are booked in; the server names the key so. */
  devicesIds = unordered(OptionalInt64, 'apiDetails', 13);
  routesIds = unordered(OptionalInt64, 'rs', 14);
}

export class DeviceIdsOfPersonId extends Message {
  static override className = 'DeviceIdsOfPersonId';
  static override wireOrder = [3, 2];

  personId = int64('personId', 2);
  deviceIds = unordered(Int64, 'deviceIds', 3);
}

export class TeamDetails extends Message {
  static override className = 'TeamDetails';
  static override wireOrder = [3, 2, 5, 4];

  team = one(Team, 'team', 2);
  routesFromRingIds = list(Int64, 'routesFromRingIds', 3);
  /** By member. */
  bookableDevices = list(DeviceIdsOfPersonId, 'bookableDevices', 4);
  serializedId = id('serializedId', 5);

  get id() {
    return this.serializedId;
  }
}

export class TeamRow extends Message {
  static override className = 'TeamRow';
  static override wireOrder = [2, 4, 3];

  team = one(Team, 'team', 2);
  tenant = one(Tenant, 'tenant', 3);
  serializedId = id('serializedId', 4);

  get id() {
    return this.serializedId;
  }
}

export class TeamRequest extends Message {
  static override className = 'TeamRequest';
  static override wireOrder = [6, 3, 5, 2, 4];

  tenantId = int64('tenantId', 2);
  companyId = int64('companyId', 3);
  personId = int64('personId', 4);
  /** The company of this person. */
  companyByPersonId = int64('companyByPersonId', 5);
  voipTeam = optionalBool('voipTeam', 6);
}

export class Division extends Message {
  static override className = 'Division';
  static override wireOrder = [5, 4, 6, 3, 2];

  id = int64('id', 2);
  tenantId = int64('tenantId', 3);
  name_i18n = map(Text, 'name_i18n', 4);
  description_i18n = map(Text, 'description_i18n', 5);
  teamId = int64('teamId', 6);

  get name() {
    return inUsedLanguage(this.name_i18n);
  }

  get description() {
    return inUsedLanguage(this.description_i18n);
  }
}

export class DivisionRequest extends Message {
  static override className = 'DivisionRequest';
  static override tag = { di: 'DivisionRequest' };

  divisionId = int64('divisionId', 2);
}

export class Location extends Message {
  static override className = 'Location';
  static override wireOrder = [3, 4, 5, 2, 6];

  id = int64('id', 2);
  companyId = int64('companyId', 3);
  name = text('name', 4);
  closed = bool('closed', 5);
  locationAddress = one(Address, 'locationAddress', 6);
}

export class LocationRequest extends Message {
  static override className = 'LocationRequest';

  companyId = int64('companyId', 2);
  hideClosed = bool('hideClosed', 3);
}

/** A calendar of holidays, which can build on others. */
export class HolidayCollection extends Message {
  static override className = 'HolidayCollection';
  static override wireOrder = [5, 4, 6, 3, 2];

  id = int64('id', 2);
  name = text('name', 3);
  parentCollectionsIds = unordered(Int64, 'parentCollectionsIds', 4);
  companyId = int64('companyId', 5);
  /** Holds wherever no other is chosen. */
  globalDefault = bool('globalDefault', 6);
}

export class HolidayCollectionRow extends Message {
  static override className = 'HolidayCollectionRow';
  static override wireOrder = [4, 2, 3];

  holidayCollection = one(HolidayCollection, 'holidayCollection', 2);
  tenant = one(Tenant, 'tenant', 3);
  serializedId = id('serializedId', 4);

  get id() {
    return this.serializedId;
  }
}

export class HolidayCollectionRequest extends Message {
  static override className = 'HolidayCollectionRequest';
  static override tag = { ho: 'HolidayCollectionRequest' };

  holidayCollectionId = int64('holidayCollectionId', 2);
}

export class Holiday extends Message {
  static override className = 'Holiday';
  static override wireOrder = [4, 5, 3, 2];

  id = int64('id', 2);
  name = text('name', 3);
  date = date('date', 4);
  holidayCollectionId = int64('holidayCollectionId', 5);
}

export class HolidayRequest extends Message {
  static override className = 'HolidayRequest';
  static override tag = { ho: 'HolidayRequest' };
  static override wireOrder = [3, 2];

  holidayId = int64('holidayId', 2);
  holidayCollectionId = int64('holidayCollectionId', 3);
}

contents({
  860: GroupRequest,
  861: GroupActionRequest,
  862: GroupActionResponse,
  863: TeamDetails,
  864: TeamRow,
  865: TeamRequest,
  866: DivisionRequest,
  867: LocationRequest,
  868: HolidayCollectionRow,
  869: HolidayCollectionRequest,
  870: HolidayRequest,
});

entities({ 885: Group, 886: Team, 887: Division, 888: Location, 889: HolidayCollection, 890: Holiday });
