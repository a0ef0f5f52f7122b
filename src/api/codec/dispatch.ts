/**
 * Which class is it? Where a field can hold any message or any entity, JSON names the class by its type tag, and the
 * binary form by the number under which the value stands.
 */
import type { Kind } from './field';
import { readJson, writeJson } from './json';
import { kindOf, Scalar } from './kinds';
import { basesOfFamilies, type Layout, layoutOf, Message, type MessageClass, setTagKey } from './message';

type Members = Readonly<Record<number, MessageClass>>;

/** The classes of one union of the binary form. */
class Union {
  readonly byNumber = new Map<number, MessageClass>();
  readonly numbers = new Map<MessageClass, number>();

  add(members: Members, tagKey: string): void {
    for (const [key, type] of Object.entries(members)) {
      const number = Number(key);
      const other = this.byNumber.get(number);
      if (other) throw new Error(`${other.className} and ${type.className} share the number ${number}`);
      this.byNumber.set(number, type);
      this.numbers.set(type, number);
      setTagKey(type, tagKey);
    }
    tags = undefined;
  }

  /** The members of a family stand under the number of their base. */
  numberOf(layout: Layout | undefined): number | undefined {
    return layout && (this.numbers.get(layout.type) ?? this.numberOf(layout.base));
  }
}

const contentUnion = new Union();
const entityUnion = new Union();

/** Registers what queries and answers can carry, with the numbers in the binary form; tagged with `t`. */
export const contents = (members: Members): void => contentUnion.add(members, 't');
/** Registers the objects that the server stores, with the numbers in the binary form; tagged with `e`. */
export const entities = (members: Members): void => entityUnion.add(members, 'e');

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
  const types = [...contentUnion.numbers.keys(), ...entityUnion.numbers.keys(), ...basesOfFamilies()];
  for (const type of types) add(layoutOf(type));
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

export type Content = Message | string | number | boolean;

const isObject = (value: unknown): value is object => value !== null && typeof value === 'object';

const unionKind = (union: Union): Kind<Content> => ({
  fromJson: (json) => (isObject(json) ? readTagged(json) : ((json ?? undefined) as Content | undefined)),
  toJson: (value) => (value instanceof Message ? writeJson(value) : value),
  equals: (a, b) => (a instanceof Message ? a.equals(b) : a === b),
  copy: (value) => (value instanceof Message ? value.deepCopy() : (value ?? undefined)),
  sample(sampler) {
    const [first] = union.byNumber.values();
    return first && sampler.message(first);
  },
  wire: 2,
  read(from) {
    let value: Content | undefined;
    const end = from.enter();
    while (from.pos < end) {
      const tag = from.uint32();
      const type = union.byNumber.get(tag >>> 3);
      if (type && (tag & 7) === 2) value = kindOf<Message>(type).read(from);
      else if (tag === scalarTag) value = Scalar.read(from);
      else from.skip(tag);
    }
    from.leave(end);
    return value;
  },
  write(to, tag, value) {
    const number = value instanceof Message ? union.numberOf(layoutOf(value.constructor as MessageClass)) : 0;
    if (number === undefined) return;
    to.uint32(tag);
    const start = to.begin();
    if (value instanceof Message)
      kindOf<Message>(value.constructor as MessageClass).write(to, (number << 3) | 2, value);
    else Scalar.write(to, scalarTag, value);
    to.end(start);
  },
});

/** Some answers are just a text. */
const scalarTag = 10;

export const AnyContent = unionKind(contentUnion);
export const AnyEntity = unionKind(entityUnion) as Kind<Message>;
