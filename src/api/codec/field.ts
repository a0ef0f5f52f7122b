import type { Message, MessageClass } from './message';
import type { Reader, Writer } from './wire';

/** What can be done with the values of one kind. `undefined` as an answer means "no value". */
// biome-ignore lint/suspicious/noExplicitAny: a field of any kind can stand beside any other
export interface Kind<T = any> {
  /** As the list of all declarations calls it. */
  readonly name: string;
  /** Gets whatever the key holds, null included. */
  fromJson(json: unknown): T | undefined;
  /** The JSON text; without one, the key is left out. */
  toJson(value: T | undefined): string | undefined;
  equals(a: T | undefined, b: T | undefined): boolean;
  copy(value: T | undefined): T | undefined;
  /** Some value, for tests and demonstrations. */
  sample(sampler: Sampler): T | undefined;

  /** The wire type, and the way of one value; `present` is what an earlier occurrence of the field left. */
  readonly wire: 0 | 1 | 2;
  read(from: Reader, present?: T): T | undefined;
  /** Writes nothing, the tag included, for a value that the binary form cannot carry. */
  write(to: Writer, tag: number, value: T): void;
}

/** The same kind in a record with the same layout as all others, where its operations are found fastest. */
export function uniform<T>(kind: Kind<T>): Kind<T> {
  const { name, fromJson, toJson, equals, copy, sample, wire, read, write } = kind;
  return { name, fromJson, toJson, equals, copy, sample, wire, read, write };
}

/** Makes up values, no two of them alike. */
export interface Sampler {
  next(): number;
  /** Nothing where messages are nested deeply enough. */
  message(type: MessageClass): Message | undefined;
}

export interface Field {
  readonly name: string;
  /** Its place among the fields of the class. */
  readonly index: number;
  readonly kind: Kind;
  readonly initial: unknown;

  readonly key: string;
  /** The key as it stands in a JSON text, as the first one or after others. */
  readonly firstKey: string;
  readonly nextKey: string;
  /** Key and value where the field holds its default, and that value by itself. */
  readonly unchanged: string;
  readonly initialJson: unknown;

  readonly number: number;
  /** Number and wire type, as they stand before each value. */
  readonly tag: number;
}

/** A field while its class is being described, before its name is known. */
class Declaration {
  constructor(
    readonly kind: Kind,
    readonly key: string,
    readonly number: number,
    readonly initial: unknown,
  ) {}

  toField(name: string, index: number): Field {
    const { key, number, initial } = this;
    const kind = uniform(this.kind);
    const json = kind.toJson(initial);
    return {
      name,
      index,
      kind,
      initial,
      key,
      number,
      firstKey: `{"${key}":`,
      nextKey: `,"${key}":`,
      unchanged: json === undefined ? '' : `,"${key}":${json}`,
      initialJson: json && JSON.parse(json),
      tag: (number << 3) | kind.wire,
    };
  }
}

let describing = false;

/** What the fields take in place of their defaults while `construct` is at work. */
let given: readonly unknown[] | undefined;
let next = 0;

/** Declares a field of any kind; the functions in fields.ts are shorthands for it. */
export function field<T>(kind: Kind<T>, key: string, number: number): T | undefined;
export function field<T>(kind: Kind<T>, key: string, number: number, initial: T): T;
export function field<T>(kind: Kind<T>, key: string, number: number, initial?: T): T | undefined {
  return fieldOf(itself, kind, key, number, initial);
}

const itself = <T>(kind: T) => kind;

/** Declares a field whose kind is made from something else, but not before the class is described. */
export function fieldOf<T, Of>(
  make: (of: Of) => Kind<T>,
  of: Of,
  key: string,
  number: number,
  initial?: T,
): T | undefined {
  if (given) {
    const value = given[next++] as T | null | undefined;
    return value === undefined ? initial : (value ?? undefined);
  }
  return describing ? (new Declaration(make(of), key, number, initial) as T) : initial;
}

/**
 * A message with the given values, one for each field in order: undefined leaves the default, and null leaves nothing.
 * Filling in a finished message would take several times as long, with a search for each field by its name.
 */
export function construct<T extends Message>(type: MessageClass<T>, values: readonly unknown[]): T {
  given = values;
  next = 0;
  try {
    return new type();
  } finally {
    given = undefined;
  }
}

/** All fields of a class, those of its bases first. */
export function fieldsOf(type: MessageClass): Field[] {
  describing = true;
  try {
    return Object.entries(new type())
      .filter((entry): entry is [string, Declaration] => entry[1] instanceof Declaration)
      .map(([name, declaration], index) => declaration.toField(name, index));
  } finally {
    describing = false;
  }
}

/** The values of all fields in order; going through the message once finds them faster than their names do. */
export function valuesOf(message: object, fields: readonly Field[]): unknown[] {
  const source = message as Record<string, unknown>;
  const values: unknown[] = new Array(fields.length);
  let next = 0;
  for (const name in source) {
    if (fields[next]?.name === name) values[next++] = source[name];
  }
  return next === fields.length ? values : fields.map(({ name }) => source[name]);
}
