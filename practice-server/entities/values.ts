/** Reading and changing a message by field paths, such as `settings.pin`, `numbers[2]` or `texts['shoe.size']`. */

const steps = (path: string) => [...path.matchAll(/\['(.*?)'\]|[^.[\]]+/g)].map(([step, key]) => key ?? step);

export const readValue = (entity: object, path: string): unknown =>
  steps(path).reduce<unknown>(readStep, entity);

/** Only fields that the message has can be written. */
export function writeValue(entity: object, path: string, value: unknown): void {
  const names = steps(path);
  const last = names.pop() ?? '';
  const parent = names.reduce<unknown>(readStep, entity);
  if (parent instanceof Map) parent.set(last, value);
  else if (parent && Object.hasOwn(parent, last)) (parent as Record<string, unknown>)[last] = value;
}

function readStep(node: unknown, step: string): unknown {
  if (node instanceof Map) return node.get(step) ?? node.get(Number(step));
  return node && Object.hasOwn(node, step) ? (node as Record<string, unknown>)[step] : undefined;
}
