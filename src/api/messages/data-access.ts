/**
 * The one protocol for everything that the server stores: query a page, fetch by id, change. What a request asks for
 * and what an answer brings along is described by groups of fields (see field-lists.ts) and by access rights.
 */
import {
  AnyEntity,
  anyContent,
  anyEntity,
  bool,
  contents,
  enumeration,
  family,
  field,
  Id,
  Int64,
  id,
  int32,
  int64,
  type Kind,
  list,
  listOf,
  type MemberOf,
  Message,
  map,
  mapById,
  one,
  optionalInt64,
  Scalar,
  Text,
  text,
  unordered,
} from '../codec/fields';
import { CustomFieldDefinitions } from './custom-fields';

export type AccessRight = MemberOf<typeof AccessRight>;
export const AccessRight = enumeration(
  'AccessRight',
  [
    'None',
    'Read',
    'ReadWrite',
    'ReadDelete',
    'ReadWriteDelete',
    'ReadCreate',
    'ReadWriteCreate',
    'ReadDeleteCreate',
    'ReadWriteDeleteCreate',
  ],
  {
    None: 'N',
    Read: 'R',
    ReadWrite: 'W',
    ReadDelete: 'D',
    ReadWriteDelete: 'WD',
    ReadCreate: 'RC',
    ReadWriteCreate: 'WC',
    ReadDeleteCreate: 'DC',
    ReadWriteDeleteCreate: 'WDC',
  },
);

/** How an entity is shown where another message only refers to it. */
export class EntityDisplay extends Message {
  static override className = 'EntityDisplay';

  id = id('id', 2);
  fullDisplay = text('fullDisplay', 3);
  shortDisplay = text('shortDisplay', 4);
  /** The class name of the entity; with the id it names one entity. */
  type = text('type', 5);
  mimeType = text('mimeType', 6);
  rights = one(AccessRight, 'rights', 7);
  cssClass = text('cssClass', 8);
  durationMs = optionalInt64('durationMs', 9);
  imageAttachmentId = id('imageAttachmentId', 10);
}

// Conditions and order of a query

export type AdvancedQueryOperator = MemberOf<typeof AdvancedQueryOperator>;
export const AdvancedQueryOperator = enumeration('AdvancedQueryOperator', [
  'Equals',
  'InsensitiveEquals',
  'InsensitiveNotEquals',
  'LesserOrNull',
  'GreaterOrNull',
  'GreaterEqual',
  'LessEqual',
  'Less',
  'Greater',
  'Contains',
  'NotContains',
  'NotEquals',
  'InsensitiveContains',
  'NotInsensitiveContains',
  'StartsWith',
  'NotStartsWith',
  'InsensitiveStartsWith',
  'InsensitiveNotStartsWith',
]);

type ScalarValue = string | number | boolean;
const Scalars = listOf(Scalar);

/** One value or several; in the binary form always a list, where a list of one reads back as its value. */
const ConditionValue: Kind<ScalarValue | ScalarValue[]> = {
  name: 'scalar or several',
  fromJson: (json) =>
    Array.isArray(json) ? (Scalars.fromJson(json) as ScalarValue[]) : Scalar.fromJson(json),
  toJson: (value) => JSON.stringify(value ?? null),
  equals: (a, b) => (Array.isArray(a) && Array.isArray(b) ? Scalars.equals(a, b) : a === b),
  copy: (value) => (Array.isArray(value) ? [...value] : value),
  sample: Scalars.sample,
  wire: 2,
  read(from) {
    const values: ScalarValue[] = [];
    const end = from.enter();
    while (from.pos < end) {
      const tag = from.uint32();
      const value = tag === 10 ? Scalar.read(from) : from.skip(tag);
      if (value !== undefined) values.push(value);
    }
    from.leave(end);
    return values.length === 1 ? values[0] : values;
  },
  write(to, tag, value) {
    to.uint32(tag);
    const start = to.begin();
    for (const item of [value].flat()) Scalar.write(to, 10, item);
    to.end(start);
  },
};

export class AdvancedQueryField extends Message {
  static override className = 'AdvancedQueryField';
  static override wireOrder = [2, 4, 3];

  /** Dotted, as in `settings.pin`. */
  fieldPath = text('fieldPath', 2);
  operator = one(AdvancedQueryOperator, 'operator', 3);
  value = field(ConditionValue, 'value', 4);
}

/** A node of the filter tree: all of its conditions must hold, or any of them. */
export class AdvancedQueryList extends Message {
  static override className = 'AdvancedQueryList';
  static override wireOrder = [3, 2, 4];

  and = bool('and', 2);
  queryLists = list(AdvancedQueryList, 'queryLists', 3);
  queries = list(AdvancedQueryField, 'queries', 4);
}

export class OrderField extends Message {
  static override className = 'OrderField';

  name = text('name', 2);
  desc = bool('desc', 3);
}

// Reading

export class DaoRequest extends Message {
  static override className = 'DaoRequest';

  queryTag = int64('tag', 4);
  /** The groups of fields to read. */
  fieldList = unordered(Text, 'list', 5);
  queryWriteFieldLists = bool('qw', 6);
  queryAccessRights = bool('qa', 7);
  queryEntityDisplays = bool('ed', 8);
  queryCustomFieldDefinitions = bool('ec', 9);
}

export class DaoFetchRequest extends DaoRequest {
  static override className = 'DaoFetchRequest';

  /** Each with the version that is already at hand. */
  ids = mapById(Int64, 'i', 2);
}

export class DaoQueryRequest extends DaoRequest {
  static override className = 'DaoQueryRequest';

  ids = list(Id, 'ids', 2);
  /** The filters of the entity's own kind, such as a `ContactRequest`. */
  request = anyContent('r', 3);
  searchQuery = text('sq', 4);
  maxResults = int32('mr', 5);
  firstResult = int32('fr', 6);
  countFullList = bool('cfr', 7);
  orderFields = list(OrderField, 'of', 8);
  orderDesc = bool('od', 9);
  advancedQuery = one(AdvancedQueryList, 'aq', 10);
  /** Lets a subscription send changed rows in place of the whole list. */
  enableChangedUpdates = bool('ecu', 11);
}

family(DaoRequest, { 2: DaoFetchRequest, 3: DaoQueryRequest });

export class DaoFetchUpdate extends Message {
  static override className = 'DaoFetchUpdate';

  addIds = mapById(Int64, 'addIds', 2);
  removeIds = list(Id, 'removeIds', 3);
}

/** A changed row of a subscribed list; without an entity the row is gone. */
export class ResponseListUpdate extends Message {
  static override className = 'ResponseListUpdate';

  index = int32('index', 2);
  entity = anyEntity('entity', 3);
}

export class DaoResponse extends Message {
  static override className = 'DaoResponse';

  queryTag = int64('tag', 4);
  referenced = list(EntityDisplay, 'r', 5);
  globalAccessRight = one(AccessRight, 'ar', 6);
  acessRights = mapById(AccessRight, 'ars', 7);
  globalWriteFieldList = list(Text, 'wfl', 8);
  writeFieldLists = mapById(listOf(Text), 'wfls', 9);
  globalReadFieldList = list(Text, 'rfl', 10);
  readFieldLists = mapById(listOf(Text), 'rfls', 11);
  createAllowedEntityNames = list(Text, 'cae', 12);
  customFieldDefinitions = map(CustomFieldDefinitions, 'cfd', 13);
  /** Names the sets of `customFieldDefinitions` that hold for an entity. */
  entityIdToCustomFieldDefinitions = mapById(listOf(Text), 'ecf', 14);
}

export class DaoFetchResponse extends DaoResponse {
  static override className = 'DaoFetchResponse';

  updates = list(AnyEntity, 'updates', 2);
  versions = mapById(Int64, 'versions', 3);
  notFounds = unordered(Id, 'notFounds', 4);
}

export class DaoQueryResponse extends DaoResponse {
  static override className = 'DaoQueryResponse';

  full = list(AnyEntity, 'full', 2);
  changed = list(ResponseListUpdate, 'ch', 3);
  fullCount = int64('fc', 4);
  firstResult = int32('fr', 5);
  maxResults = int32('mr', 6);
  orderField = text('of', 7);
  orderDescending = bool('od', 8);
}

family(DaoResponse, { 2: DaoFetchResponse, 3: DaoQueryResponse });

// Changing

export type DaoUpdateRequestType = MemberOf<typeof DaoUpdateRequestType>;
export const DaoUpdateRequestType = enumeration('DaoUpdateRequestType', ['Create', 'Update', 'Delete']);

/** Adds to a collection or takes from it, in place of replacing it. */
export class DaoUpdateFieldHint extends Message {
  static override className = 'DaoUpdateFieldHint';

  extendCollection = bool('extendCollection', 2);
  removeFromCollection = bool('removeFromCollection', 3);
}

export class DaoUpdateRequest extends Message {
  static override className = 'DaoUpdateRequest';

  requestType = one(DaoUpdateRequestType, 'ty', 2);
  validateOnly = bool('v', 3);
  createEntityName = text('ce', 4);
  templateEntityId = id('ti', 5);
  ids = list(Id, 'ids', 6);
  /** Holds the new values; only the fields named in `updateFields` count. */
  updateData = anyEntity('en', 7);
  updateFields = list(Text, 'uf', 8);
  fieldHints = map(DaoUpdateFieldHint, 'fh', 9);
  request = anyContent('r', 10);
}

export class UpdateError extends Message {
  static override className = 'UpdateError';

  message = text('message', 2);
  errorArgs = list(Scalar, 'errorArgs', 3);
}

export class UpdateErrors extends Message {
  static override className = 'UpdateErrors';

  errors = list(UpdateError, 'errors', 2);
}

/** The errors of one entity by field path. */
export class FieldErrors extends Message {
  static override className = 'FieldErrors';

  fieldErrors = map(UpdateErrors, 'fieldErrors', 2);
}

export class DaoUpdateResponse extends Message {
  static override className = 'DaoUpdateResponse';

  success = bool('ok', 2);
  globalErrors = one(UpdateErrors, 'ge', 3);
  fieldErrors = mapById(FieldErrors, 'fe', 4);
  /** The entities that were made or changed. */
  ids = list(Id, 'ids', 5);
  dependendData = list(EntityDisplay, 'deps', 6);
  customFieldDefinitions = map(CustomFieldDefinitions, 'cfd', 7);
  changedData = list(EntityDisplay, 'chnd', 8);
}

contents({
  4: DaoRequest,
  5: DaoResponse,
  6: DaoFetchUpdate,
  7: DaoUpdateRequest,
  8: DaoUpdateResponse,
  9: FieldErrors,
});
