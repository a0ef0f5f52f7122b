/** Reading and changing a message by dotted field paths, such as `settings.pin` or `numbers[2]`. */

type Node = Record<string, unknown> | Map<unknown, unknown> | undefined;

const steps = (path: string) => path.split(/[.[\]']+/).filter(Boolean);

export function readValue(entity: object, path: string): unknown {
  return steps(path).reduce<unknown>((node, step) => readStep(node as Node, step), entity);
}

export function writeValue(entity: object, path: string, value: unknown): void {
  const names = steps(path);
  const last = names.pop()!;
  const parent = names.reduce<unknown>((node, step) => readStep(node as Node, step), entity) as Node;
  if (parent instanceof Map) parent.set(last, value);
  else if (parent) parent[last] = value;
}

function readStep(node: Node, step: string): unknown {
  return node instanceof Map ? (node.get(step) ?? node.get(Number(step))) : node?.[step];
}
