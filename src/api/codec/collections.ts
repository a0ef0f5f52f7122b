/**
 * Lists and maps. In the binary form each stands in a record of its own, so that an empty one differs from none, and
 * each element of a list in another, so that it can be missing.
 */
import type { Kind } from './field';
import { plainJson } from './json';
import { Int64, kindOf, type Of, once, Text } from './kinds';
import { Reader } from './wire';

const elementTag = 10;

const listKind = once(
  <T>(item: Kind<T>): Kind<(T | undefined)[]> => ({
    name: `list of ${item.name}`,
    fromJson(json) {
      if (!Array.isArray(json)) return undefined;
      const list = new Array<T | undefined>(json.length);
      for (let i = 0; i < list.length; i++) list[i] = item.fromJson(json[i]);
      return list;
    },
    toJson(list) {
      if (!list?.length) return list && '[]';
      let text = '';
      for (const value of list) text += (text ? ',' : '[') + (item.toJson(value) ?? 'null');
      return `${text}]`;
    },
    copy: (list) => list?.map((value) => item.copy(value)),
    sample: (sampler) => [item.sample(sampler), item.sample(sampler)].filter((value) => value !== undefined),
    equals: (a, b) =>
      a === b || (!!a && !!b && a.length === b.length && a.every((value, i) => item.equals(value, b[i]))),
    wire: 2,
    read(from, present) {
      const list = present ?? [];
      const end = from.enter();
      while (from.pos < end) {
        const tag = from.uint32();
        if (tag === elementTag) list.push(readElement(item, from));
        else from.skip(tag);
      }
      from.leave(end);
      return list;
    },
    write(to, tag, list) {
      to.uint32(tag);
      const start = to.begin();
      for (const value of list) {
        to.uint32(elementTag);
        const element = to.begin();
        if (value != null) item.write(to, 8 | item.wire, value);
        to.end(element);
      }
      to.end(start);
    },
  }),
);

/** Lists as the elements of lists and maps. */
export const listOf = <T>(of: Of<T>) => listKind(kindOf(of)) as Kind<T[]>;

function readElement<T>(item: Kind<T>, from: Reader): T | undefined {
  let value: T | undefined;
  const end = from.enter();
  while (from.pos < end) {
    const tag = from.uint32();
    if (tag === (8 | item.wire)) value = item.read(from, value);
    else from.skip(tag);
  }
  from.leave(end);
  return value;
}

/** A list whose order means nothing: two are equal when they hold the same elements. */
const bagKind = once(
  <T>(item: Kind<T>): Kind<(T | undefined)[]> => ({
    ...listKind(item),
    name: `set of ${item.name}`,
    equals(a, b) {
      const rest = [...(b ?? [])];
      return (
        (a?.length ?? 0) === rest.length &&
        (a ?? []).every((value) => {
          const i = rest.findIndex((other) => item.equals(value, other));
          if (i >= 0) rest.splice(i, 1);
          return i >= 0;
        })
      );
    },
  }),
);

export const bagOf = <T>(of: Of<T>) => bagKind(kindOf(of)) as Kind<T[]>;

/** How the keys of a map are held, and what they are on the wire. */
interface Keys<K> {
  readonly name: string;
  readonly wire: Kind;
  fromWire(key: string | number): K;
  toWire(key: K): string | number;
}
const asText: Keys<string> = { name: 'text', wire: Text, fromWire: String, toWire: (key) => key };
const asNumber: Keys<number> = { name: 'number', wire: Int64, fromWire: Number, toWire: (key) => key };
/** Held as texts, although they are the numbers of entities. */
const asId: Keys<string> = {
  name: 'id',
  wire: Int64,
  fromWire: String,
  toWire: (key) => (key === '' ? Number.NaN : Number(key)),
};

const mapWith = <K extends string | number>(keys: Keys<K>) =>
  once(
    <T>(item: Kind<T>): Kind<Map<K, T | undefined>> => ({
      name: `map from ${keys.name} to ${item.name}`,
      fromJson: (json) =>
        json !== null && typeof json === 'object' && !Array.isArray(json)
          ? new Map(Object.entries(json).map(([key, value]) => [keys.fromWire(key), item.fromJson(value)]))
          : undefined,
      toJson(map) {
        if (!map) return undefined;
        let text = '';
        for (const [key, value] of map) {
          const json = item.toJson(value);
          if (json !== undefined) text += `${text ? ',' : '{'}${plainJson(`${key}`)}:${json}`;
        }
        return text ? `${text}}` : '{}';
      },
      copy: (map) => map && new Map([...map].map(([key, value]) => [key, item.copy(value)])),
      sample(sampler) {
        const key = keys.fromWire(sampler.next());
        const value = item.sample(sampler);
        return new Map(value === undefined ? [] : [[key, value]]);
      },
      equals: (a, b) =>
        a === b ||
        (!!a &&
          !!b &&
          a.size === b.size &&
          [...a].every(([key, value]) => b.has(key) && item.equals(value, b.get(key)))),
      wire: 2,
      read(from, present) {
        const map = present ?? new Map<K, T | undefined>();
        const end = from.enter();
        while (from.pos < end) {
          const tag = from.uint32();
          if (tag === elementTag) readEntry(map, keys, item, from);
          else from.skip(tag);
        }
        from.leave(end);
        return map;
      },
      write(to, tag, map) {
        to.uint32(tag);
        const start = to.begin();
        for (const [key, value] of map) {
          to.uint32(elementTag);
          const entry = to.begin();
          keys.wire.write(to, 8 | keys.wire.wire, keys.toWire(key) as never);
          if (value != null) item.write(to, 16 | item.wire, value);
          to.end(entry);
        }
        to.end(start);
      },
    }),
  );

/** Enough zeros for the default of any kind: 0, false, an empty text or an empty message. */
const blank = () => new Reader(new Uint8Array(8));

function readEntry<K, T>(map: Map<K, T | undefined>, keys: Keys<K>, item: Kind<T>, from: Reader): void {
  let key: string | number | undefined;
  let value: T | undefined;
  let found = false;
  const end = from.enter();
  while (from.pos < end) {
    const tag = from.uint32();
    if (tag === (8 | keys.wire.wire)) key = keys.wire.read(from);
    else if (tag === (16 | item.wire)) {
      value = item.read(from, value);
      found = true;
    } else throw new RangeError(`Unknown field in a map entry, tag ${tag}`);
  }
  from.leave(end);
  map.set(keys.fromWire(key ?? keys.wire.read(blank()) ?? ''), found ? value : item.read(blank()));
}

const textMapKind = mapWith(asText);
const numberMapKind = mapWith(asNumber);
const idMapKind = mapWith(asId);
export const mapByText = <T>(of: Of<T>) => textMapKind(kindOf(of)) as Kind<Map<string, T>>;
export const mapByNumberOf = <T>(of: Of<T>) => numberMapKind(kindOf(of)) as Kind<Map<number, T>>;
export const mapByIdOf = <T>(of: Of<T>) => idMapKind(kindOf(of)) as Kind<Map<string, T>>;
