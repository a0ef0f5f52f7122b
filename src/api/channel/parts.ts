/** The parts of which the messages between participants consist: how each is read and written. */

/** Why a message can't be read. */
export class MalformedMessage extends Error {}

/** Walks through one message; its header has been read. */
export interface Reader {
  readonly bytes: Uint8Array;
  at: number;
  /** Where the message ends by its own account. */
  readonly announcedEnd: number;
}

export interface Part<T> {
  /** In bytes; the least for a part whose length varies. */
  readonly length: number;
  readonly varies?: boolean;
  read(from: Reader): T;
  write(value: T): Uint8Array;
}

export type ValueOf<P> = P extends Part<infer T> ? T : never;

/** Unsigned, the most significant byte first. */
export function decodeNumber(bytes: Uint8Array, at: number, width: number): number {
  return bytes.subarray(at, at + width).reduce((value, byte) => value * 256 + byte, 0);
}

export function encodeNumber(value: number, width: number): Uint8Array {
  const bytes = new Uint8Array(width);
  for (let at = width - 1, rest = value; at >= 0; at--, rest = Math.floor(rest / 256)) bytes[at] = rest % 256;
  return bytes;
}

export function concatenate(parts: readonly Uint8Array[]): Uint8Array<ArrayBuffer> {
  const whole = new Uint8Array(parts.reduce((length, part) => length + part.length, 0));
  let at = 0;
  for (const part of parts) {
    whole.set(part, at);
    at += part.length;
  }
  return whole;
}

/** A number as wide as given, changed on its way if need be. */
function number<T = number>(
  width: number,
  from: (value: number) => T = (value) => value as T,
  to: (value: T) => number = Number,
): Part<T> {
  return {
    length: width,
    read(reader) {
      const value = decodeNumber(reader.bytes, reader.at, width);
      reader.at += width;
      return from(value);
    },
    write: (value) => encodeNumber(to(value), width),
  };
}

export const byte = number(1);
export const long = number(8);
export const flag = number(1, (value) => value === 1);
/** The uppermost bit means something else. */
export const level = number(1, (value) => value & 127);
/** Between 0 and 1. */
export const fraction = number(
  2,
  (value) => value / 65_535,
  (value) => Math.round(value * 65_535),
);

/** Ends with the message. */
export const text: Part<string> = {
  length: 0,
  varies: true,
  read: ({ bytes, at }) => new TextDecoder().decode(bytes.subarray(at)),
  write: (value) => new TextEncoder().encode(value),
};

/** Repeats up to the end of the message. */
export function repeated<T>(
  problem: string,
  readOne: (reader: Reader) => T | undefined,
  writeOne: (value: T) => Uint8Array,
  end: (reader: Reader) => number = ({ announcedEnd }) => announcedEnd,
): Part<readonly T[]> {
  return {
    length: 0,
    varies: true,
    read(reader) {
      const values: T[] = [];
      while (reader.at < end(reader)) {
        const value = readOne(reader);
        if (value === undefined) throw new MalformedMessage(problem);
        values.push(value);
      }
      return values;
    },
    write: (values) => concatenate(values.map(writeOne)),
  };
}

/** The next bytes, if there are as many. */
export function take(reader: Reader, length: number): Uint8Array | undefined {
  if (reader.bytes.length - reader.at < length) return undefined;
  reader.at += length;
  return reader.bytes.subarray(reader.at - length, reader.at);
}
