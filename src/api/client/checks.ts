import type { Check } from '../contract/api-client';
import type { Message } from '../contract/messages';

/** The check for one or several message classes. */
export function isA<C extends readonly (abstract new () => Message)[]>(
  ...types: C
): Check<InstanceType<C[number]>> {
  return (content): content is InstanceType<C[number]> => types.some((type) => content instanceof type);
}

export const isText: Check<string> = (content) => typeof content === 'string';

export const isBoolean: Check<boolean> = (content) => typeof content === 'boolean';

/** For answers that only say that something was done. */
export const isEmpty: Check<undefined> = (content): content is undefined => content === undefined;
