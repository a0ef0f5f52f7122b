import type { FieldDescription, FieldDescriptionList } from '../contract/fields';
import { inlineTypeOf, withoutIndexes } from '../contract/fields';

/** The fields that belong to any of the lists which the server has granted, under their full paths. */
export function allowedFields(fields: FieldDescriptionList, granted: readonly string[]): ReadonlySet<string> {
  const allowed = new Set<string>();
  const add = (
    descriptions: readonly FieldDescription[],
    lists: readonly string[],
    prefix: string,
    withOwnLists: boolean,
  ) => {
    for (const { fieldName, fieldLists, type } of descriptions) {
      // What has no list of its own comes along with the object around it.
      const isAllowed = fieldLists.length ? fieldLists.some((list) => lists.includes(list)) : withOwnLists;
      if (!isAllowed) continue;
      allowed.add(prefix + fieldName);
      const inline = inlineTypeOf(type);
      if (!inline) continue;
      const { included, fieldListIncludes: includes } = inline;
      const inner = includes ? lists.flatMap((list) => includes[list] ?? []) : lists;
      add(included.fieldDescriptions, inner, `${prefix}${fieldName}.`, !includes);
    }
  };
  add(fields.fieldDescriptions, granted, '', false);
  return allowed;
}

/** Without a set there is no restriction. */
export const isReadable = (allowed: ReadonlySet<string> | undefined, path: string): boolean =>
  !allowed || allowed.has(withoutIndexes(path));

/** An empty set restricts nothing either: the server says with its access rights who may not write at all. */
export const isWritable = (allowed: ReadonlySet<string> | undefined, path: string): boolean =>
  !allowed?.size || allowed.has(withoutIndexes(path));
