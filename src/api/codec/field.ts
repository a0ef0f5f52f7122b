import type { Message, MessageClass } from './message';
import type { Reader, Writer } from './wire';

/** What can be done with the values of one kind. `undefined` as an answer means "no value". */
// biome-ignore lint/suspicious/noExplicitAny: a field of any kind can stand beside any other
export interface Kind<T = any> {
  /** Gets whatever the key holds, null included. */
  fromJson(json: unknown): T | undefined;
  toJson(value: T | undefined): unknown;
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

/** Makes up values, no two of them alike. */
export interface Sampler {
  next(): number;
  /** Nothing where messages are nested deeply enough. */
  message(type: MessageClass): Message | undefined;
}

export interface Field {
  readonly name: string;
  readonly kind: Kind;
  readonly key: string;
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
  ) {}
}

let describing = false;

/** Declares a field of any kind; the functions in fields.ts are shorthands for it. */
export function field<T>(kind: Kind<T>, key: string, number: number): T | undefined;
export function field<T>(kind: Kind<T>, key: string, number: number, initial: T): T;
export function field<T>(kind: Kind<T>, key: string, number: number, initial?: T): T | undefined {
  return describing ? (new Declaration(kind, key, number) as T) : initial;
}

/** All fields of a class, those of its bases first. */
export function fieldsOf(type: MessageClass): Field[] {
  describing = true;
  try {
    return Object.entries(new type()).flatMap(([name, value]: [string, unknown]) =>
      value instanceof Declaration
        ? [
            {
              name,
              kind: value.kind,
              key: value.key,
              number: value.number,
              tag: (value.number << 3) | value.kind.wire,
            },
          ]
        : [],
    );
  } finally {
    describing = false;
  }
}
