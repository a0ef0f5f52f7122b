/** Reading and changing objects by the path of a field, such as `settings.pin` or `numbers[2].number`. */

import { CopyHelper } from '../../../foundation/copy';

const stepsOf = (path: string): string[] =>
  [...path.matchAll(/\[([^\]]*)\]|[^.[\]]+/g)].map(([step, key]) => key ?? step);

function readStep(node: unknown, step: string): unknown {
  if (node instanceof Map) return node.get(step);
  return (node as Record<string, unknown> | null | undefined)?.[step];
}

export const readPath = (object: unknown, path: string): unknown => stepsOf(path).reduce(readStep, object);

/** False when an object on the way is missing. */
export function writePath(object: object, path: string, value: unknown): boolean {
  const steps = stepsOf(path);
  const last = steps.pop() ?? '';
  const parent = steps.reduce(readStep, object as unknown);
  if (parent instanceof Map) {
    if (value === undefined) parent.delete(last);
    else parent.set(last, value);
  } else if (parent) (parent as Record<string, unknown>)[last] = value;
  return !!parent;
}

/** The list or map that a path leads into, and the way from there: `numbers[2].number` is `numbers` and `[2].number`. */
export function splitAtIndex(path: string): readonly [root: string, inner: string] {
  const at = path.indexOf('[');
  return at < 0 ? [path, ''] : [path.slice(0, at), path.slice(at)];
}

/** A copy in which one value differs. */
export function withValueAt(root: unknown, inner: string, value: unknown): unknown {
  if (!inner) return value;
  const copy = CopyHelper.deepCopy(root) ?? new Map();
  writePath(copy as object, inner, value);
  return copy;
}
