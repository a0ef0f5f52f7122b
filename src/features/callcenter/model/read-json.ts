/** What another version or somebody's script has stored may be anything. */
export type Json = Readonly<Record<string, unknown>>;

export const asRecord = (value: unknown): Json =>
  typeof value === 'object' && value !== null ? (value as Json) : {};

export const asList = (value: unknown): readonly unknown[] => (Array.isArray(value) ? value : []);

export const asNumber = (value: unknown, otherwise = 0): number =>
  typeof value === 'number' && Number.isFinite(value) ? value : otherwise;

/** Ids are also stored as texts. */
export const asIds = (value: unknown): readonly number[] => [
  ...new Set(
    asList(value)
      .map(Number)
      .filter((id) => Number.isInteger(id) && id > 0),
  ),
];

export function asOneOf<T extends string>(value: unknown, allowed: readonly T[]): T | undefined {
  return allowed.find((known) => known === value);
}

export const asSome = <T extends string>(value: unknown, allowed: readonly T[]): readonly T[] =>
  allowed.filter((known) => asList(value).includes(known));
