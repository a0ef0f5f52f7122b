/** JSON in which maps survive, which it would write as empty objects. */
export function toText(value: unknown): string {
  return JSON.stringify(value, (_key, part) => (part instanceof Map ? { $map: [...part] } : part));
}

export function fromText(text: string): unknown {
  return JSON.parse(text, (_key, part) => (Array.isArray(part?.$map) ? new Map(part.$map) : part));
}

/** What each window keeps under one key, by the window's name; the short names are what is stored. */
export type WindowEntries = Map<string, { readonly c: unknown; readonly t: number }>;

const MAX_WINDOWS = 10;

/** Fails for whatever else is stored under the key. */
export function decodeEntries(text: string | null): WindowEntries {
  const stored = fromText(text ?? '{}');
  if (typeof stored !== 'object' || stored === null || Array.isArray(stored)) {
    throw new TypeError('No entries of windows');
  }
  return new Map(Object.entries(stored));
}

export const encodeEntries = (entries: WindowEntries) => toText(Object.fromEntries(entries));

/** Drops the entries written longest ago; the window that asks keeps its own. Answers how many went. */
export function dropSurplus(entries: WindowEntries, own: string): number {
  const others = [...entries].filter(([name]) => name !== own).sort(([, a], [, b]) => b.t - a.t);
  const surplus = others.slice(MAX_WINDOWS - (entries.has(own) ? 1 : 0));
  for (const [name] of surplus) entries.delete(name);
  return surplus.length;
}

export function dropOlderThan(entries: WindowEntries, time: number, own: string): number {
  const old = [...entries].filter(([name, { t }]) => name !== own && !(t >= time));
  for (const [name] of old) entries.delete(name);
  return old.length;
}
