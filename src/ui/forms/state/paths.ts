/** Reading and changing objects by the path of a field, such as `settings.pin` or `numbers[2].number`. */

const stepsOf = (path: string): readonly string[] =>
  [...path.matchAll(/\[(.*?)\](?=\.|$)|[^.[\]]+/g)].map(([step, key]) => key ?? step);

function readStep(node: unknown, step: string): unknown {
  if (node instanceof Map) return node.get(step);
  return (node as Record<string, unknown> | null | undefined)?.[step];
}

export const readPath = (object: unknown, path: string): unknown => stepsOf(path).reduce(readStep, object);

/** The list or map that a path leads into, and the way from there: `numbers[2].number` is `numbers` and `[2].number`. */
export function splitAtIndex(path: string): readonly [root: string, inner: string] {
  const at = path.indexOf('[');
  return at < 0 ? [path, ''] : [path.slice(0, at), path.slice(at)];
}

/** The same object with one other value; what lies beside the way there is shared. `create` fills gaps on the way. */
export function withValueAt<T>(
  object: T,
  path: string,
  value: unknown,
  create: (path: string) => unknown = () => ({}),
): T {
  const change = (node: unknown, steps: readonly string[], place: string): unknown => {
    const [step, ...rest] = steps;
    if (step === undefined) return value;
    const present = node ?? create(place);
    const next = change(readStep(present, step), rest, place ? `${place}.${step}` : step);
    if (present instanceof Map) return new Map(present).set(step, next);
    const copy = Array.isArray(present) ? [...present] : Object.create(Object.getPrototypeOf(present));
    return Object.assign(copy, present, { [step]: next });
  };
  return change(object, stepsOf(path), '') as T;
}
