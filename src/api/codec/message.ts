/**
 * The one pattern of every server message.
 *
 * A message is a class whose fields are declared one per line. The call on the right of each field says what it
 * holds, under which JSON key it travels and which protobuf number it has:
 *
 *     export class StreamDescriptor extends Message {
 *       static override className = 'StreamDescriptor';
 *       participantId = text('participantId', 3);
 *       stopped = bool('stopped', 5);
 *     }
 *
 * In everyday use such a call just returns the field's default, so instances are plain objects with plain
 * properties. Once per class the declarations are read back (`layoutOf`), and everything else follows from them:
 * equality and copy here, the JSON form in json.ts, the binary form in binary.ts. A message that is read or copied is
 * constructed with its values at once: then the calls return those.
 */
import { construct, type Field, fieldsOf } from './field';

export interface MessageClass<T extends Message = Message> {
  new (): T;
  readonly className: string;
  readonly tag?: Tag;
  readonly wireOrder?: readonly number[];
  readonly derivedId?: number;
}

/** The type tag of a class in JSON, as it stands there: `{ t: 'ChatMessage' }`. */
export type Tag = Readonly<Record<string, string>>;

/** What was declared for a class. */
export interface Layout {
  readonly type: MessageClass;
  /** Set where the class is a member of its base's family. */
  readonly base?: Layout;
  readonly memberNumber: number;
  readonly members: readonly Layout[];
  readonly standsAlone: boolean;

  readonly tag?: Tag;
  /** How the JSON text ends, which includes the tag. */
  readonly jsonEnd: string;
  readonly jsonIfEmpty: string;
  /** In the order of the JSON form, those of the base first. */
  readonly fields: readonly Field[];
  /** What the class adds to its base, in the order of the binary form. */
  readonly own: readonly Field[];
  readonly byNumber: readonly (Field | undefined)[];
  readonly byKey: ReadonlyMap<string, Field>;
}

interface Family {
  readonly members: Readonly<Record<number, MessageClass>>;
  readonly standsAlone: boolean;
}

const families = new Map<MessageClass, Family>();
const tagKeys = new Map<MessageClass, string>();
const layouts = new Map<MessageClass, Layout>();

/**
 * Makes the classes derived from a base known to it, so that a field of the base's type can hold any of them. The
 * numbers are those of the protobuf oneof `subClass`. A base that does not stand alone reads an unknown tag as nothing.
 */
export function family(
  base: MessageClass,
  members: Readonly<Record<number, MessageClass>>,
  { standsAlone = true } = {},
): void {
  families.set(base, { members, standsAlone });
}

export const basesOfFamilies = (): Iterable<MessageClass> => families.keys();

/** Names the JSON key that carries the class name of a message; a `tag` declared by the class goes before. */
export function setTagKey(type: MessageClass, key: string): void {
  tagKeys.set(type, key);
}

export function layoutOf(type: MessageClass): Layout {
  const known = layouts.get(type);
  if (known) return known;
  const parent = Object.getPrototypeOf(type) as MessageClass;
  const base = (parent as unknown) === Message ? undefined : layoutOf(parent);
  // The base has described its whole family.
  return layouts.get(type) ?? describeFamily(type, base);
}

function describeFamily(type: MessageClass, base: Layout | undefined, number = 0): Layout {
  // A class that its base does not know travels as that base.
  const layout = base && !number ? base : describe(type, base, number);
  layouts.set(type, layout);
  if (layout.type === type) {
    for (const [key, member] of Object.entries(families.get(type)?.members ?? {})) {
      (layout.members as Layout[]).push(describeFamily(member, layout, Number(key)));
    }
  }
  return layout;
}

function describe(type: MessageClass, base: Layout | undefined, memberNumber: number): Layout {
  const fields = fieldsOf(type);
  const inherited = new Set(base?.fields.map(({ name }) => name));
  const own = fields.filter(({ name }) => !inherited.has(name));
  const standsAlone = families.get(type)?.standsAlone ?? true;

  const byNumber: Field[] = [];
  const taken = new Map(
    Object.entries(families.get(type)?.members ?? {}).map(([no, m]) => [+no, m.className]),
  );
  for (const field of own) {
    const other = taken.get(field.number);
    if (other)
      throw new Error(`${type.className}: ${field.name} and ${other} share the number ${field.number}`);
    taken.set(field.number, field.name);
    byNumber[field.number] = field;
  }

  const order = Object.hasOwn(type, 'wireOrder') ? (type.wireOrder ?? []) : [];
  const place = ({ number }: Field) => (order.includes(number) ? order.indexOf(number) : order.length);
  own.sort((a, b) => place(a) - place(b));
  const tag = tagOf(type, base);
  return {
    type,
    base,
    memberNumber,
    members: [],
    standsAlone,
    tag,
    jsonEnd: tag ? JSON.stringify(tag).replace('{', ',') : '}',
    jsonIfEmpty: JSON.stringify(tag ?? {}),
    fields,
    own,
    byNumber,
    byKey: new Map(fields.map((field) => [field.key, field])),
  };
}

function tagOf(type: MessageClass, base: Layout | undefined): Tag | undefined {
  if (Object.hasOwn(type, 'tag')) return type.tag;
  const key = tagKeys.get(type) ?? (base && tagKeyOf(base));
  return key && (families.get(type)?.standsAlone ?? true) ? { [key]: type.className } : undefined;
}

const tagKeyOf = (layout: Layout): string | undefined =>
  (layout.tag && Object.keys(layout.tag)[0]) ??
  tagKeys.get(layout.type) ??
  (layout.base && tagKeyOf(layout.base));

/** The member of a family that the type tag names. */
export function taggedMember(layout: Layout, json: object): Layout | undefined {
  for (const member of layout.members) {
    const found = isTagged(json, member.tag) ? member : taggedMember(member, json);
    if (found) return found;
  }
  return undefined;
}

function isTagged(json: object, tag: Tag | undefined): boolean {
  for (const key in tag) return valueIn(json, key) === tag[key];
  return false;
}

/** The fields of a message, each of them optional; values that it only works out are none. */
export type Fields<T> = { [K in keyof T as IsField<T, K> extends true ? K : never]?: T[K] };
type IsField<T, K extends keyof T> = T[K] extends (...args: never[]) => unknown
  ? false
  : Same<{ [Q in K]: T[K] }, { -readonly [Q in K]: T[K] }>;
type Same<A, B> = (<X>() => X extends A ? 1 : 2) extends <X>() => X extends B ? 1 : 2 ? true : false;

/** Base of everything that travels to or from the server; made with `X.of({ … })`. */
export abstract class Message {
  static readonly className: string;
  static readonly tag?: Tag;
  /** Protobuf numbers as the binary form writes them, where that is not the order of declaration. */
  static readonly wireOrder?: readonly number[];
  /** The protobuf number of a `serializedId` that is worked out: it is written, and nothing when it is read. */
  static readonly derivedId?: number;

  /** A new message with the given fields; all others hold their defaults. */
  static of<T extends Message>(this: new () => T, fields: Fields<T>): T {
    const message = new this();
    for (const [name, value] of Object.entries(fields)) {
      if (value !== undefined) message[name as keyof T] = value as T[keyof T];
    }
    return message;
  }

  /** An independent copy. Also rebuilds an instance from the plain data that a port delivers. */
  static deepCopy<T extends Message>(this: new () => T, source: Fields<T> | undefined): T | undefined {
    // biome-ignore lint/complexity/noThisInStatic: the class that is asked, which is never this one
    return source == null ? undefined : copyFields(this as MessageClass<T>, source);
  }

  deepCopy(): this {
    return copyFields(this.constructor as MessageClass<this>, this);
  }

  getClassName(): string {
    return (this.constructor as MessageClass).className;
  }

  /** All that a log may show: logs go into error reports, and messages hold what people write. */
  toString(): string {
    return this.getClassName();
  }

  /** Looks at the fields of this class only, so a base can equal a message of a derived class. */
  equals(other: unknown): boolean {
    if (this === other) return true;
    const type = this.constructor as MessageClass;
    if (!(other instanceof type)) return false;
    return layoutOf(type).fields.every(({ kind, name }) =>
      kind.equals(valueIn(this, name), valueIn(other, name)),
    );
  }
}

const valueIn = (message: object, name: string): unknown => (message as Record<string, unknown>)[name];

/** A new message with copies of what the source holds. */
function copyFields<T extends Message>(type: MessageClass<T>, source: object): T {
  const { fields } = layoutOf(type);
  return construct(
    type,
    fields.map(({ kind, name }) => kind.copy(valueIn(source, name))),
  );
}

/**
 * A copy that keeps the class of the value, as far as the family of the declared class knows it. Data from a port has
 * lost its class; there the names of the fields tell it.
 */
export function copyOfFamily(declared: MessageClass, source: Message): Message {
  const layout = layoutOf(declared);
  if (!layout.members.length) return copyFields(declared, source);
  const isInstance = source instanceof Message;
  const type = isInstance ? (source.constructor as MessageClass) : closest(layout, source).type;
  return copyFields(type, source);
}

function closest(layout: Layout, source: object): Layout {
  const tagged = taggedMember(layout, source);
  if (tagged) return tagged;
  const fitting = layout.members.filter(({ own }) => own.every(({ name }) => name in source));
  const [first] = fitting.sort((a, b) => b.own.length - a.own.length);
  return first ? closest(first, source) : layout;
}
