/**
 * The fields that messages are made of. Each takes its JSON key, its protobuf number and, where it is not the usual
 * one, its default: 0 and false for required values, nothing for all others.
 */
import { bagOf, listOf, mapByIdOf, mapByNumberOf, mapByText } from './collections';
import { AnyContent, AnyEntity, type Content } from './dispatch';
import { field, fieldOf } from './field';
import {
  Bool,
  Double,
  Id,
  Int32,
  Int64,
  kindOf,
  type Of,
  OptionalBool,
  OptionalDouble,
  OptionalInt32,
  OptionalInt64,
  Text,
  Time,
} from './kinds';
import type { Message } from './message';

export { listOf } from './collections';
export { AnyEntity, contents, entities } from './dispatch';
export { enumeration, type MemberOf } from './enumeration';
export { field, type Kind } from './field';
export {
  Bool,
  Id,
  Int32,
  Int64,
  OptionalBool,
  OptionalInt32,
  OptionalInt64,
  Scalar,
  Text,
  Time,
} from './kinds';
export { family, Message } from './message';

export function text(key: string, number: number): string | undefined;
export function text(key: string, number: number, initial: string): string;
export function text(key: string, number: number, initial?: string): string | undefined {
  return field(Text, key, number, initial);
}

export const int64 = (key: string, number: number, initial = 0) => field(Int64, key, number, initial);
export const int32 = (key: string, number: number, initial = 0) => field(Int32, key, number, initial);
export const double = (key: string, number: number, initial = 0) => field(Double, key, number, initial);
export const bool = (key: string, number: number, initial = false) => field(Bool, key, number, initial);

export const optionalInt64 = (key: string, number: number) => field(OptionalInt64, key, number);
export const optionalInt32 = (key: string, number: number) => field(OptionalInt32, key, number);
export const optionalDouble = (key: string, number: number) => field(OptionalDouble, key, number);
export const optionalBool = (key: string, number: number) => field(OptionalBool, key, number);

export const date = (key: string, number: number) => field(Time, key, number);
/** The id of an entity, where it can be a number or a text. */
export const id = (key: string, number: number) => field(Id, key, number);

/** A message, or a member of an enumeration. */
export function one<T>(of: Of<T>, key: string, number: number): T | undefined;
export function one<T>(of: Of<T>, key: string, number: number, initial: NoInfer<T>): T;
export function one<T>(of: Of<T>, key: string, number: number, initial?: T): T | undefined {
  return fieldOf(kindOf<T>, of, key, number, initial);
}

export const list = <T>(of: Of<T>, key: string, number: number) => fieldOf(listOf<T>, of, key, number);
/** A list whose order means nothing. */
export const unordered = <T>(of: Of<T>, key: string, number: number) => fieldOf(bagOf<T>, of, key, number);

export const map = <T>(of: Of<T>, key: string, number: number) => fieldOf(mapByText<T>, of, key, number);
export const mapByNumber = <T>(of: Of<T>, key: string, number: number) =>
  fieldOf(mapByNumberOf<T>, of, key, number);
/** Keys that are held as texts, although the binary form numbers them. */
export const mapById = <T>(of: Of<T>, key: string, number: number) => fieldOf(mapByIdOf<T>, of, key, number);

/** Any message that is registered as a content, or a plain value. */
export const anyContent = (key: string, number: number): Content | undefined =>
  field(AnyContent, key, number);
/** Any registered entity. */
export const anyEntity = (key: string, number: number): Message | undefined => field(AnyEntity, key, number);
