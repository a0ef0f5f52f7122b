import type { MemberOf } from '#api/codec/enumeration';
import type { Message, MessageClass } from '#api/codec/message';
import type { CustomFieldDefinition } from '#api/messages/custom-fields';
import {
  CollectionFieldType,
  FieldType,
  FieldTypes,
  I18nFieldType,
  InlineFieldType,
  type LookupFieldType,
} from './field-types';

/** One field of an entity, as lists, filters and forms know it. */
export interface FieldDescription {
  /** Dotted, from the outermost entity: `company.name`. */
  readonly fieldName: string;
  /** Where the value is kept: translated texts have a place of their own. */
  readonly valuePath: string;
  readonly type: FieldType;
  /** Of its text, such as `category.name`. */
  readonly labelKey: string;
  /** Set for a field that the company has added to its entities. */
  readonly custom?: CustomFieldDefinition;
  /** The server's names for the groups of fields that it belongs to; with them the server grants rights. */
  readonly fieldLists: readonly string[];
  /** The inline field, or the list of inline entities, that holds this one. */
  readonly inlinedIn?: FieldDescription;
  /** No two entities share the value, so it can't be edited for several at once. */
  readonly unique: boolean;
}

/** How a field is declared; a bare type stands for a field that belongs to every list. */
export interface FieldDefinition<List extends string = string, Type extends FieldType = FieldType> {
  readonly type: Type;
  /** All, unless given. */
  readonly fieldLists?: readonly List[];
  readonly unique?: boolean;
}

export function field<List extends string, Type extends FieldType>(
  type: Type,
  ...fieldLists: readonly List[]
): FieldDefinition<List, Type> {
  return { type, fieldLists };
}

/** A field that identifies the entity, by itself or together with others; in every list, unless some are named. */
export function unique<List extends string = never, Type extends FieldType = FieldType>(
  type: Type,
  ...fieldLists: readonly List[]
): FieldDefinition<List, Type> {
  return { type, fieldLists: fieldLists.length ? fieldLists : undefined, unique: true };
}

/** The id of every entity. */
export const key: FieldDefinition<never> = {
  type: FieldTypes.IntNotNull({ min: 0 }),
  fieldLists: [],
  unique: true,
};

/** What the server has for most entities: one list of fields for forms, one for tables. */
export const usualLists = ['ApiDetails', 'ApiList'] as const;

/** An enumeration, or the names themselves. */
type NameIn<Lists> = Lists extends readonly (infer Name)[] ? Name : MemberOf<Lists>;

type FieldName<T> = Exclude<keyof T, keyof Message>;
type Definitions<T, List extends string> = {
  readonly [K in FieldName<T>]?: FieldType | FieldDefinition<List>;
};
type TypeIn<D> = D extends FieldDefinition<string, infer Type> ? Type : D;
type InnerPath<D> = TypeIn<D> extends InlineFieldType<infer Path> ? Path : never;
/** The names of the fields, and the dotted ones of what is inline. */
type PathOf<D> = { [K in keyof D & string]: K | `${K}.${InnerPath<D[K]>}` }[keyof D & string];

export interface FieldListOptions<Base extends string = never> {
  /** By what the server can sort; several paths in one text sort by one after the other. */
  readonly orderFields?: readonly string[];
  /** The fields of the class that this one extends. */
  readonly base?: FieldDescriptionList<object, Base>;
}

/**
 * Describes the fields of an entity, once for all its lists and forms:
 *
 *     export const tariffFields = describeFields(Tariff, TariffFieldList, {
 *       id: key,
 *       name: FieldTypes.StringNotNull(100),
 *       companyId: field(FieldTypes.LookupNull(Company), 'ApiDetails', 'ApiListAll'),
 *     }, { orderFields: ['name', 'company.name'] });
 */
export function describeFields<
  T extends object,
  const Lists extends object,
  const D extends Definitions<T, NameIn<Lists> & string>,
  Base extends string = never,
>(
  entityClass: (new () => T) & { readonly className: string },
  lists: Lists,
  definitions: D & { readonly [K in Exclude<keyof D, FieldName<T>>]: never },
  options?: FieldListOptions<Base>,
): FieldDescriptionList<T, PathOf<D> | Base>;
export function describeFields(
  entityClass: { readonly className: string },
  lists: object,
  definitions: Readonly<Record<string, FieldType | FieldDefinition>>,
  { base, orderFields = [] }: FieldListOptions<string> = {},
): FieldDescriptionList {
  const { className } = entityClass;
  const subject = className.charAt(0).toLowerCase() + className.slice(1);
  const own = Object.entries(definitions).map(([name, definition]) => {
    const {
      type,
      fieldLists = Object.values<string>(lists as never),
      unique = false,
    }: FieldDefinition = definition instanceof FieldType ? { type: definition } : definition;
    return {
      fieldName: name,
      valuePath: placeFor(name, type),
      type,
      labelKey: `${subject}.${name}`,
      fieldLists,
      unique,
    };
  });
  const inherited = base?.fieldDescriptions.filter(({ fieldName }) => !(fieldName in definitions)) ?? [];
  return new FieldDescriptionList(
    entityClass as MessageClass,
    [...inherited, ...own],
    [...(base?.orderFields ?? []), ...orderFields],
  );
}

/** The fields of one class; `Path` names them for the compiler. */
export class FieldDescriptionList<T extends object = object, Path extends string = string> {
  /** Those of inlined entities too, under their paths in this one. */
  readonly byField: ReadonlyMap<string, FieldDescription>;
  /** Only for the compiler, which refuses fields that are not described. */
  declare readonly knows?: readonly [T, Path];

  constructor(
    readonly entityClass: MessageClass | undefined,
    readonly fieldDescriptions: readonly FieldDescription[],
    readonly orderFields: readonly string[],
  ) {
    const all = fieldDescriptions.flatMap((description) => [description, ...inlined(description)]);
    this.byField = new Map(all.map((description) => [description.fieldName, description]));
  }

  /** The description for the path of a value, such as `numbers[2].number`. */
  find(path: string): FieldDescription | undefined {
    return this.byField.get(path) ?? this.byField.get(withoutIndexes(path));
  }
}

/** The names of what is described. */
export type PathsOf<Fields> = Fields extends FieldDescriptionList<infer _, infer Path> ? Path : never;

function inlined(outer: FieldDescription): FieldDescription[] {
  const inline = inlineTypeOf(outer.type);
  return (inline?.included.fieldDescriptions ?? []).flatMap((inner) => {
    const description = {
      ...inner,
      fieldName: `${outer.fieldName}.${inner.fieldName}`,
      valuePath: `${outer.valuePath}.${inner.valuePath}`,
      inlinedIn: outer,
    };
    return [description, ...inlined(description)];
  });
}

const placeFor = (name: string, type: FieldType) => (type instanceof I18nFieldType ? `${name}_i18n` : name);

/** What stands in a field or in each element of its list. */
export const elementTypeOf = (type: FieldType): FieldType =>
  type instanceof CollectionFieldType ? type.valueType : type;

export const inlineTypeOf = (type: FieldType): InlineFieldType | undefined => {
  const element = elementTypeOf(type);
  return element instanceof InlineFieldType ? element : undefined;
};

export const lookupClassOf = (type: FieldType): string | undefined =>
  (elementTypeOf(type) as Partial<LookupFieldType>).className;

/** The name that a company has given a field of its own may have brackets, too. */
export const withoutIndexes = (path: string): string => path.replace(/\[.*?\](?=\.|$)/g, '');

/** Fields of an object that is no entity of the server, such as a filter. */
export function plainFields(
  fields: readonly { readonly name: string; readonly type: FieldType; readonly labelKey?: string }[],
): FieldDescriptionList {
  const descriptions = fields.map(({ name, type, labelKey }) => ({
    fieldName: name,
    valuePath: placeFor(name, type),
    type,
    labelKey: labelKey ?? name,
    fieldLists: [],
    unique: false,
  }));
  return new FieldDescriptionList(undefined, descriptions, []);
}
