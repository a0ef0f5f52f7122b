import type { Fields, MessageClass } from '#api/codec/message';
import { NumberContent, StringContent } from '#api/messages/custom-fields';
import { getLogger } from '#foundation/contract/logging';
import { hasText } from '#foundation/equality/presence';
import { DateHelper, type DateTimeType, type FormatType, type Time } from '#foundation/format/dates';
import { dayOfMoment, momentOfDay } from '#foundation/format/days';
import type { FieldDescriptionList } from './fields';

const log = getLogger('FieldType');

/** What a field can hold. Each type reads what people type, and says what is wrong with a value. */
export abstract class FieldType {
  constructor(
    /** The field may stay empty. */
    readonly nullAllowed: boolean,
  ) {}

  parse(value: unknown): unknown {
    return value ?? undefined;
  }

  /** Keys of errors; nothing when the value will do. */
  validateValue(_value: unknown): readonly string[] | undefined {
    return undefined;
  }
}

/** Numbers with decimals. */
export class NumberFieldType extends FieldType {
  protected readonly usualDigits: number = 3;

  constructor(readonly content?: NumberContent) {
    super(content?.nullAllowed ?? true);
  }

  /** How many decimals can be entered. */
  get fractionDigits(): number {
    const { maxFractionDigits, minFractionDigits } = this.content ?? {};
    return maxFractionDigits ?? minFractionDigits ?? this.usualDigits;
  }

  override parse(value: unknown): number | undefined {
    return value === undefined || value === null || value === ''
      ? undefined
      : Number.parseFloat(String(value));
  }

  override validateValue(value: unknown): readonly string[] | undefined {
    const number = this.parse(value);
    const { min, max } = this.content ?? {};
    if (number === undefined) return undefined;
    if (min !== undefined && number < min) return ['valueTooSmall'];
    if (max !== undefined && number > max) return ['valueTooLarge'];
    return undefined;
  }
}

class IntFieldType extends NumberFieldType {
  protected override readonly usualDigits = 0;

  override parse(value: unknown): number | undefined {
    if (value === undefined || value === null || value === '') return undefined;
    if (typeof value === 'number') return value;
    if (typeof value === 'string') return Number.parseInt(value, 10);
    log.w(`Unknown type for number parsing: ${typeof value}`)();
    return undefined;
  }
}

export class StringFieldType extends FieldType {
  constructor(readonly content?: StringContent) {
    super(content?.nullAllowed ?? true);
  }

  get allowEmptyString(): boolean {
    return this.content?.emptyAllowed ?? false;
  }

  /** 0 for no limit. */
  get maxLength(): number {
    return this.content?.maxLength ?? 0;
  }

  override parse(value: unknown): string | undefined {
    return value === undefined || value === null ? undefined : String(value);
  }

  override validateValue(value: unknown): readonly string[] | undefined {
    const text = this.parse(value);
    if (text === undefined) return undefined;
    // The first length that is refused, not the last one that is accepted.
    if (this.maxLength > 0 && text.length >= this.maxLength) return ['valueTooLong'];
    return text === '' && !this.allowEmptyString ? ['mustNotBeNull'] : undefined;
  }
}

export class DateFieldType extends FieldType {
  readonly dateTimeType: DateTimeType;

  constructor(
    readonly date: boolean,
    readonly time: boolean,
    nullAllowed: boolean,
    /** The same day for everybody, in whatever time zone they are. */
    private readonly isShared = false,
  ) {
    super(nullAllowed);
    const type = DateHelper.dateTimeType(date, time);
    if (!type) throw new Error('either date or time must be true or both for a date format');
    this.dateTimeType = type;
  }

  /** Follows the language in use. */
  get dateTimeFormat() {
    return DateHelper.getDateTimeLocaleFormat(this.date, this.time)!;
  }

  getStringFormat(formatType: FormatType = 'Short'): string {
    return DateHelper.getStringFormat(this.dateTimeFormat, formatType);
  }

  getPlaceholderFormat(formatType: FormatType = 'Short'): string {
    return DateHelper.getPlaceholderFormat(this.getStringFormat(formatType));
  }

  format(value: Time | null | undefined, formatType: FormatType = 'Short'): string {
    return DateHelper.format(this.shown(value), this.getStringFormat(formatType));
  }

  /** As a moment of the day or time that people see here. */
  shown(value: Time | null | undefined): Time | null | undefined {
    return this.isShared && value ? dayOfMoment(new Date(value)) : value;
  }

  /** The value for a day or time that was entered here. */
  stored(entered: Date): Date {
    return this.isShared ? momentOfDay(entered) : entered;
  }

  override parse(value: unknown): Date | undefined {
    if (value === undefined || value === null || value instanceof Date) return value ?? undefined;
    return DateHelper.parseDateTime(String(value), this.dateTimeFormat);
  }

  override validateValue(value: unknown): readonly string[] | undefined {
    if (value === undefined || value === null || value instanceof Date) return undefined;
    const counts = this.nullAllowed || hasText(value);
    return counts && !this.parse(value) ? ['unknownDate'] : undefined;
  }
}

export class BooleanFieldType extends FieldType {}

export class EnumFieldType extends FieldType {
  constructor(
    readonly type: object,
    /** Stands before each member in the key of its text. */
    readonly enumMessageKeyPrefix: string,
    nullAllowed: boolean,
  ) {
    super(nullAllowed);
  }

  get members(): readonly string[] {
    return Object.values(this.type);
  }
}

/** The id of another entity. */
export class LookupFieldType extends FieldType {
  constructor(
    readonly className: string,
    nullAllowed: boolean,
  ) {
    super(nullAllowed);
  }
}

/** An object inside the entity, with fields of its own. */
export class InlineFieldType<Path extends string = string> extends FieldType {
  constructor(
    readonly included: FieldDescriptionList<object, Path>,
    nullAllowed: boolean,
    /** From a list of the outer entity to those of the inner one; without it, they have the same names. */
    readonly fieldListIncludes?: Readonly<Record<string, string>>,
  ) {
    super(nullAllowed);
  }

  get type(): MessageClass | undefined {
    return this.included.entityClass;
  }
}

export class MapFieldType extends FieldType {
  constructor(
    readonly keyType: FieldType,
    readonly valueType: FieldType,
  ) {
    super(true);
  }
}

/** A text for each language, kept under the name of the field with "_i18n" behind it. */
export class I18nFieldType extends FieldType {}

export class CollectionFieldType extends FieldType {
  constructor(
    readonly valueType: FieldType,
    nullAllowed: boolean,
    /** The order is no part of the value. */
    readonly unordered: boolean,
  ) {
    super(nullAllowed);
  }
}

type Lookup = { readonly className: string };
type Includes = Readonly<Record<string, string>>;

const limits = (nullAllowed: boolean, content: Fields<NumberContent> = {}) =>
  NumberContent.of({ ...content, nullAllowed });
const words = (nullAllowed: boolean, maxLength: number, content: Fields<StringContent>) =>
  StringContent.of({ emptyAllowed: nullAllowed, ...content, maxLength, nullAllowed });

/** Makes the types of fields; those without anything to say are shared. */
export const FieldTypes = {
  Int: (content: Fields<NumberContent>) => new IntFieldType(NumberContent.of(content)),
  IntNull: (content?: Fields<NumberContent>) => new IntFieldType(limits(true, content)),
  IntNotNull: (content?: Fields<NumberContent>) => new IntFieldType(limits(false, content)),
  Float: (content: Fields<NumberContent>) => new NumberFieldType(NumberContent.of(content)),
  FloatNull: (content?: Fields<NumberContent>) => new NumberFieldType(limits(true, content)),
  FloatNotNull: (content?: Fields<NumberContent>) => new NumberFieldType(limits(false, content)),

  String: (content: Fields<StringContent>) => new StringFieldType(StringContent.of(content)),
  /** May stay empty; a length of 0 is no limit. */
  StringNull: (maxLength = 0, content: Fields<StringContent> = {}) =>
    new StringFieldType(words(true, maxLength, content)),
  StringNotNull: (maxLength = 0, content: Fields<StringContent> = {}) =>
    new StringFieldType(words(false, maxLength, content)),
  Unknown: new StringFieldType(words(true, 0, {})),
  I18N: new I18nFieldType(true),

  BooleanNull: new BooleanFieldType(true),
  BooleanNotNull: new BooleanFieldType(false),
  EnumNull: (type: object, keyPrefix = '') => new EnumFieldType(type, keyPrefix, true),
  EnumNotNull: (type: object, keyPrefix = '') => new EnumFieldType(type, keyPrefix, false),

  /** From the beginning of a day here, such as in a filter. */
  DateNull: new DateFieldType(true, false, true),
  DateNotNull: new DateFieldType(true, false, false),
  /** A day of the calendar, such as a holiday. */
  DayNull: new DateFieldType(true, false, true, true),
  DayNotNull: new DateFieldType(true, false, false, true),
  DateTimeNull: new DateFieldType(true, true, true),
  DateTimeNotNull: new DateFieldType(true, true, false),
  TimeNull: new DateFieldType(false, true, true),
  TimeNotNull: new DateFieldType(false, true, false),

  LookupNull: ({ className }: Lookup) => new LookupFieldType(className, true),
  LookupNotNull: ({ className }: Lookup) => new LookupFieldType(className, false),
  InlineNull: <P extends string>(fields: FieldDescriptionList<object, P>, includes?: Includes) =>
    new InlineFieldType(fields, true, includes),
  InlineNotNull: <P extends string>(fields: FieldDescriptionList<object, P>, includes?: Includes) =>
    new InlineFieldType(fields, false, includes),

  Map: (keyType: FieldType, valueType: FieldType) => new MapFieldType(keyType, valueType),
  List: (valueType: FieldType) => new CollectionFieldType(valueType, true, false),
  ListNotNull: (valueType: FieldType) => new CollectionFieldType(valueType, false, false),
  Set: (valueType: FieldType) => new CollectionFieldType(valueType, true, true),
  SetNotNull: (valueType: FieldType) => new CollectionFieldType(valueType, false, true),
  SortedSet: (valueType: FieldType) => new CollectionFieldType(valueType, true, false),
  SortedSetNotNull: (valueType: FieldType) => new CollectionFieldType(valueType, false, false),
};
