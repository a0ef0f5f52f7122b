/**
 * Which class is it? Where a field can hold any message or any entity, JSON names the class by its type tag, and the
 * binary form by the number under which the value stands.
 */
import type { Kind } from './field';
import { plainJson, readJson, writeJson } from './json';
import { kindOf, Scalar } from './kinds';
import { basesOfFamilies, type Layout, layoutOf, Message, type MessageClass, setTagKey } from './message';

const byNumber = new Map<number, MessageClass>();
const numbers = new Map<MessageClass, number>();

function register(members: Readonly<Record<number, MessageClass>>, tagKey: string): void {
  for (const [key, type] of Object.entries(members)) {
    const number = Number(key);
    const other = byNumber.get(number);
    if (other) throw new Error(`${other.className} and ${type.className} share the number ${number}`);
    byNumber.set(number, type);
    numbers.set(type, number);
    setTagKey(type, tagKey);
  }
  tags = undefined;
}

/** Registers what queries and answers can carry, with the numbers in the binary form; tagged with `t`. */
export const contents = (members: Readonly<Record<number, MessageClass>>): void => register(members, 't');
/** Registers the objects that the server stores, in the same range of numbers; tagged with `e`. */
export const entities = (members: Readonly<Record<number, MessageClass>>): void => register(members, 'e');

/** The members of a family stand under the number of their base. */
export const numberOf = (layout: Layout | undefined): number | undefined =>
  layout && (numbers.get(layout.type) ?? numberOf(layout.base));

/** The classes by tag key and value. The short keys are fields of many messages too, so they come last. */
type Tags = ReadonlyMap<string, ReadonlyMap<unknown, MessageClass>>;
const mainKeys = ['t', 'e', 'dr', 'ft'];
let tags: Tags | undefined;

function findTags(): Tags {
  const found = new Map<string, Map<unknown, MessageClass>>(mainKeys.map((key) => [key, new Map()]));
  const add = ({ tag, type, members }: Layout): void => {
    for (const [key, value] of Object.entries(tag ?? {})) {
      found.set(key, (found.get(key) ?? new Map()).set(value, type));
    }
    members.forEach(add);
  };
  for (const type of [...numbers.keys(), ...basesOfFamilies()]) add(layoutOf(type));
  return found;
}

/** The message that the type tag names; nothing when no tag does. */
export function readTagged(json: object): Message | undefined {
  tags ??= findTags();
  for (const [key, classes] of tags) {
    const type = classes.get((json as Record<string, unknown>)[key]);
    if (type) return readJson(type, json);
  }
  return undefined;
}

export type Content = Message | string | number | boolean | readonly Content[];

export const isObject = (value: unknown): value is object => value !== null && typeof value === 'object';

/** Some answers are just a text; they stand under the first number. */
const scalarTag = 10;

export const AnyContent: Kind<Content> = {
  name: 'any content',
  fromJson(json) {
    if (Array.isArray(json)) return json.map(AnyContent.fromJson) as Content[];
    return isObject(json) ? readTagged(json) : ((json ?? undefined) as Content | undefined);
  },
  toJson(value) {
    if (value instanceof Message) return writeJson(value);
    if (Array.isArray(value)) return `[${value.map((item) => AnyContent.toJson(item) ?? 'null')}]`;
    return value === undefined ? undefined : plainJson(value);
  },
  equals: (a, b) => (a instanceof Message ? a.equals(b) : a === b),
  copy: (value) => (value instanceof Message ? value.deepCopy() : (value ?? undefined)),
  sample(sampler) {
    const [first] = numbers.keys();
    return first && sampler.message(first);
  },
  wire: 2,
  read(from) {
    let value: Content | undefined;
    const end = from.enter();
    while (from.pos < end) {
      const tag = from.uint32();
      const type = byNumber.get(tag >>> 3);
      if (type && (tag & 7) === 2) value = kindOf<Message>(type).read(from);
      else if (tag === scalarTag) value = Scalar.read(from);
      else from.skip(tag);
    }
    from.leave(end);
    return value;
  },
  write(to, tag, value) {
    const type = value instanceof Message ? (value.constructor as MessageClass) : undefined;
    const number = type && numberOf(layoutOf(type));
    // Lists travel in JSON only.
    if ((type && !number) || Array.isArray(value)) return;
    to.uint32(tag);
    const start = to.begin();
    if (type && number) kindOf<Message>(type).write(to, (number << 3) | 2, value as Message);
    else Scalar.write(to, scalarTag, value as Exclude<Content, object>);
    to.end(start);
  },
};

export const AnyEntity = {
  ...AnyContent,
  name: 'any entity',
  fromJson: (json) => (isObject(json) ? readTagged(json) : undefined),
} as Kind<Message>;
