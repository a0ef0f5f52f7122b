/** What the values of fields, lists and maps can be. */
import { readMessage, writeMessage } from './binary';
import { type Kind, uniform } from './field';
import { plainJson, readJson, writeJson } from './json';
import { copyOfFamily, type Message, type MessageClass } from './message';

const same = (a: unknown, b: unknown) => a === b;
/** JSON values are taken as they are, except that an object is never one of them. */
const scalar = (json: unknown) => (typeof json === 'object' ? undefined : json) as never;

const optional = {
  fromJson: scalar,
  toJson: plainJson,
  copy: (value: unknown) => (value ?? undefined) as never,
};

/** Counts as 0 when null stands for it, or when a copy finds nothing. */
const required = {
  fromJson: (json: unknown) => (typeof json === 'object' ? 0 : json) as number,
  toJson: (value: number | undefined) => plainJson(value ?? 0),
  copy: (value: number | undefined) => value ?? 0,
};

export const Text: Kind<string> = {
  name: 'text',
  ...optional,
  sample: (sampler) => `text ${sampler.next()}`,
  equals: same,
  wire: 2,
  read: (from) => from.string(),
  write(to, tag, value) {
    to.uint32(tag);
    to.string(value);
  },
};

const whole: Omit<Kind<number>, 'name' | keyof typeof optional> = {
  equals: same,
  sample: (sampler) => sampler.next(),
  wire: 0,
  read: (from) => from.sint(),
  write(to, tag, value) {
    to.uint32(tag);
    to.sint(value);
  },
};
export const Int64: Kind<number> = { name: 'int64', ...whole, ...required };
export const OptionalInt64: Kind<number> = { name: 'int64?', ...whole, ...optional };

const small: typeof whole = {
  ...whole,
  write: (to, tag, value) => Number.isFinite(value) && whole.write(to, tag, value),
};
export const Int32: Kind<number> = { name: 'int32', ...small, ...required };
export const OptionalInt32: Kind<number> = { name: 'int32?', ...small, ...optional };

const real: typeof whole = {
  equals: same,
  sample: (sampler) => sampler.next() + 0.5,
  wire: 1,
  read: (from) => from.double(),
  write(to, tag, value) {
    if (!Number.isFinite(value)) return;
    to.uint32(tag);
    to.double(value);
  },
};
export const Double: Kind<number> = { name: 'double', ...real, ...required };
export const OptionalDouble: Kind<number> = { name: 'double?', ...real, ...optional };

const flag: Omit<Kind<boolean>, 'name' | keyof typeof optional> = {
  equals: same,
  sample: () => true,
  wire: 0,
  read: (from) => from.uint32() !== 0,
  write(to, tag, value) {
    to.uint32(tag);
    to.uint32(value ? 1 : 0);
  },
};
export const Bool: Kind<boolean> = {
  name: 'bool',
  ...flag,
  fromJson: (json) => !!json,
  toJson: (value) => (value ? 'true' : 'false'),
  copy: (value) => value === true,
};
export const OptionalBool: Kind<boolean> = { name: 'bool?', ...flag, ...optional };

/** The id of an entity: a number, or a text that is one. */
export const Id: Kind<number | string> = {
  name: 'id',
  ...optional,
  equals: same,
  sample: whole.sample,
  wire: 0,
  read: whole.read,
  write(to, tag, value) {
    to.uint32(tag);
    to.sint(value === '' ? Number.NaN : Number(value));
  },
};

/** Travels as a message of its own with the milliseconds as its one field. */
export const Time: Kind<Date> = {
  name: 'time',
  fromJson: (json) => (typeof json === 'number' || typeof json === 'string' ? validDate(json) : undefined),
  toJson: (value) => value && plainJson(value.getTime()),
  equals: (a, b) => (a?.getTime() ?? -1) === (b?.getTime() ?? -1),
  copy: (value) => (value == null ? undefined : new Date(value)),
  sample: (sampler) => new Date(sampler.next()),
  wire: 2,
  read(from, present) {
    let time = present?.getTime() ?? 0;
    const end = from.enter();
    while (from.pos < end) {
      const tag = from.uint32();
      if (tag === 8) time = from.sint();
      else from.skip(tag);
    }
    from.leave(end);
    return new Date(time);
  },
  write(to, tag, value) {
    const time = value.getTime();
    if (Number.isNaN(time)) return;
    to.uint32(tag);
    const start = to.begin();
    if (time) Int64.write(to, 8, time);
    to.end(start);
  },
};

function validDate(json: number | string): Date | undefined {
  const date = new Date(json);
  return Number.isNaN(date.getTime()) ? undefined : date;
}

/** Any text, number or flag, of which only the value itself tells the kind. */
export const Scalar: Kind<string | number | boolean> = {
  name: 'scalar',
  ...optional,
  equals: same,
  sample: Text.sample,
  wire: 2,
  read(from, present) {
    let value = present;
    const end = from.enter();
    while (from.pos < end) {
      const tag = from.uint32();
      if (tag === 10) value = from.string();
      else if (tag === 16 || tag === 24) value = from.sint();
      else if (tag === 37) value = from.float();
      else if (tag === 41) value = from.double();
      else if (tag === 48) value = from.uint32() !== 0;
      else from.skip(tag);
    }
    from.leave(end);
    return value;
  },
  write(to, tag, value) {
    to.uint32(tag);
    const start = to.begin();
    if (typeof value === 'string') Text.write(to, 10, value);
    else if (typeof value === 'boolean') Bool.write(to, 48, value);
    else if (Number.isSafeInteger(value)) Int64.write(to, 24, value);
    else Double.write(to, 41, value);
    to.end(start);
  },
};

const messageKind = <T extends Message>(type: MessageClass<T>): Kind<T> => ({
  name: type.className,
  fromJson: (json) => readJson(type, json),
  toJson: (value) => (value == null ? undefined : writeJson(value)),
  equals: (a, b) => (a ? a.equals(b) : !b),
  copy: (value) => (value == null ? undefined : (copyOfFamily(type, value) as T)),
  sample: (sampler) => sampler.message(type) as T | undefined,
  wire: 2,
  read(from, present) {
    const end = from.enter();
    const message = readMessage(type, from, end, present);
    from.leave(end);
    return message as T | undefined;
  },
  write(to, tag, value) {
    to.uint32(tag);
    const start = to.begin();
    writeMessage(to, value);
    to.end(start);
  },
});

/** Kinds that are made from something else are made once for each. */
export function once<Make extends (of: never) => Kind>(make: Make): Make {
  const made = new WeakMap<object, Kind>();
  return ((of: never) => {
    const kind = made.get(of) ?? make(of);
    made.set(of, kind);
    return kind;
  }) as Make;
}

const kindOfClass = once(messageKind);
const uniformKind = once(uniform);

/** A class, an enumeration or a kind: what lists and maps can be made of. */
export type Of<T> = (new () => T) | { readonly kind: Kind<T> } | Kind<T>;

export function kindOf<T>(of: Of<T>): Kind<T> {
  if (typeof of === 'function') return uniformKind(kindOfClass(of as never)) as Kind<T>;
  return uniformKind('kind' in of ? of.kind : of) as Kind<T>;
}
