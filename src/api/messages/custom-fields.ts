/** What the fields of entities can hold, and the fields that a company adds to them. */
import {
  bool,
  enumeration,
  family,
  id,
  int32,
  int64,
  list,
  listOf,
  type MemberOf,
  Message,
  map,
  one,
  optionalDouble,
  optionalInt32,
  Text,
  text,
} from '../codec/fields';

export class FieldContent extends Message {
  static override className = 'FieldContent';
}

export type StringContentType = MemberOf<typeof StringContentType>;
export const StringContentType = enumeration('StringContentType', [
  'Url',
  'Tel',
  'Fax',
  'Jid',
  'Email',
  'Locale',
  'TimeZone',
  'Html',
]);

export class StringContent extends FieldContent {
  static override className = 'StringContent';

  contentType = one(StringContentType, 'contentType', 2);
  multiline = bool('multiline', 3);
  trimmed = bool('trimmed', 4);
  nullAllowed = bool('nullAllowed', 5);
  emptyAllowed = bool('emptyAllowed', 6);
  /** The values on offer. */
  options = list(Text, 'options', 7);
  regex = text('regex', 8);
  maxLength = int64('maxLength', 9);
}

export class NumberContent extends FieldContent {
  static override className = 'NumberContent';
  static override wireOrder = [7, 9, 2, 3, 4, 8, 5, 6];

  min = optionalDouble('min', 2);
  minExclusive = bool('minExclusive', 3);
  max = optionalDouble('max', 4);
  maxExclusive = bool('maxExclusive', 5);
  nullAllowed = bool('nullAllowed', 6);
  minFractionDigits = optionalInt32('minFractionDigits', 7);
  maxFractionDigits = optionalInt32('maxFractionDigits', 8);
  unit = text('unit', 9);
}

family(FieldContent, { 2: StringContent, 3: NumberContent });

export type CustomFieldAccessRights = MemberOf<typeof CustomFieldAccessRights>;
export const CustomFieldAccessRights = enumeration('CustomFieldAccessRights', ['None', 'Read', 'ReadWrite']);

export class CustomFieldDefinition extends Message {
  static override className = 'CustomFieldDefinition';
  static override tag = { ft: 'CustomFieldDefinition' };

  /** Tells the class where nothing else does: a port delivers plain data, and most kinds have the same fields. */
  readonly ft = this.getClassName();

  type = text('type', 13);
  accessRights = one(CustomFieldAccessRights, 'accessRights', 6);
  columnIndex = int32('columnIndex', 7);
  description = text('description', 8);
  displayName = text('displayName', 9);
  /** Fields of one group stand together. */
  grouping = text('grouping', 10);
  name = text('name', 11);
  orderInt = int32('orderInt', 12);
  required = bool('required', 14);
  showInList = bool('showInList', 15);
}

export class CustomBoolFieldDefinition extends CustomFieldDefinition {
  static override className = 'CustomBoolFieldDefinition';
}

export class CustomStringFieldDefinition extends CustomFieldDefinition {
  static override className = 'CustomStringFieldDefinition';

  /** The offered values in one text; `optionsList` holds them one by one. */
  options = text('options', 2);
  optionsDisplayValues = list(Text, 'optionsDisplayValues', 3);
  optionsList = list(Text, 'optionsList', 4);
  regex = text('regex', 5);
  ftl = bool('ftl', 6);
  html = bool('html', 7);
  link = bool('link', 8);
  multiline = bool('multiline', 9);
  password = bool('password', 10);
  telNumber = bool('telNumber', 11);
}

export class CustomDateFieldDefinition extends CustomFieldDefinition {
  static override className = 'CustomDateFieldDefinition';
}

export class CustomSoundFieldDefinition extends CustomFieldDefinition {
  static override className = 'CustomSoundFieldDefinition';
}

family(
  CustomFieldDefinition,
  {
    2: CustomBoolFieldDefinition,
    3: CustomStringFieldDefinition,
    4: CustomDateFieldDefinition,
    5: CustomSoundFieldDefinition,
  },
  { standsAlone: false },
);

/** One set of definitions, by kind and by group. */
export class CustomFieldDefinitions extends Message {
  static override className = 'CustomFieldDefinitions';
  static override wireOrder = [3, 6, 5, 2, 4];

  id = id('id', 2);
  customBoolFields = list(CustomBoolFieldDefinition, 'customBoolFields', 3);
  customStringFields = list(CustomStringFieldDefinition, 'customStringFields', 4);
  customDateFields = list(CustomDateFieldDefinition, 'customDateFields', 5);
  customFields = map(listOf(CustomFieldDefinition), 'customFields', 6);
}
