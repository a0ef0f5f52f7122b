import { copyOf } from '#foundation/contract/messaging';

type Copy<T> = (value: T) => T;

export const listOf =
  <T>(copy: Copy<T>): Copy<readonly T[]> =>
  (values) =>
    values.map((value) => copy(value));

export const mapOf =
  <T>(copy: Copy<T>): Copy<ReadonlyMap<string, T>> =>
  (values) =>
    new Map(Array.from(values, ([key, value]) => [key, copy(value)]));

export const optional =
  <T>(copy: Copy<T>): Copy<T | undefined> =>
  (value) =>
    value && copy(value);

export { copyOf };
