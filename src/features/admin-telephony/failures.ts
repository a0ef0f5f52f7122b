import type { ActionError } from '#ui/forms/contract/entity-screen';

/** The server says for each entity why an action did not work; a blank text means that it did. */
export const failuresIn = (reasons: ReadonlyMap<number, string | undefined> | undefined): ActionError[] =>
  [...(reasons ?? [])].flatMap(([id, reason]) => (reason?.trim() ? { id, messageKey: reason } : []));
