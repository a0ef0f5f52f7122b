/**
 * A value on its way: as JSON text, or in an array when JSON would change it. On the road between two windows a value is
 * copied four times, and a text is copied many times faster.
 */
export type Packed = string | readonly [unknown];

/** Deeper values may well be loops. */
const maxDepth = 50;

export function pack(value: unknown): Packed {
  return survivesJson(value, 0) ? JSON.stringify(value) : [value];
}

export function unpack(packed: Packed): unknown {
  return typeof packed === 'string' ? JSON.parse(packed) : packed[0];
}

function survivesJson(value: unknown, depth: number): boolean {
  switch (typeof value) {
    case 'string':
    case 'boolean':
      return true;
    case 'number':
      return Number.isFinite(value);
    case 'object':
      break;
    default:
      return false;
  }
  if (value === null) return true;
  if (depth > maxDepth) return false;
  if (Array.isArray(value)) {
    for (const item of value) if (!survivesJson(item, depth + 1)) return false;
    return true;
  }
  if (Object.getPrototypeOf(value) !== Object.prototype) return false;
  for (const key in value) {
    if (!survivesJson((value as Record<string, unknown>)[key], depth + 1)) return false;
  }
  return true;
}
