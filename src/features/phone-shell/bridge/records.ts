/** Takes what it was made for, and fails for anything else: what a phone's shell passes on began in other apps. */
export type Read<T> = (this: void, value: unknown) => T;

function refuse(wanted: string, value: unknown): never {
  throw new Error(`Expected ${wanted}, got ${value === null ? 'null' : typeof value}`);
}

export const text: Read<string> = (value) => (typeof value === 'string' ? value : refuse('a text', value));

export const number: Read<number> = (value) =>
  typeof value === 'number' && Number.isFinite(value) ? value : refuse('a number', value);

export const flag: Read<boolean> = (value) => (typeof value === 'boolean' ? value : refuse('a flag', value));

/** JSON knows no `undefined`. */
export const optional =
  <T>(read: Read<T>): Read<T | undefined> =>
  (value) =>
    value === undefined || value === null ? undefined : read(value);

export const listOf =
  <T>(read: Read<T>): Read<readonly T[]> =>
  (value) =>
    Array.isArray(value) ? value.map((item) => read(item)) : refuse('a list', value);

export const oneOf =
  <const T extends string>(...words: readonly T[]): Read<T> =>
  (value) =>
    words.find((word) => word === value) ?? refuse(words.join(' or '), value);

/** A record with exactly these members; whatever else came along is left behind. */
export const record =
  <T extends object>(members: { readonly [K in keyof T]-?: Read<T[K]> }): Read<T> =>
  (value) => {
    if (typeof value !== 'object' || value === null) refuse('a record', value);
    const given = value as Readonly<Record<string, unknown>>;
    const read = Object.entries<Read<unknown>>(members).map(([name, take]) => {
      try {
        return [name, take(given[name])];
      } catch (error) {
        throw new Error(`${name}: ${(error as Error).message}`);
      }
    });
    return Object.fromEntries(read) as T;
  };
