/** The JSON form of every message, derived from its declaration. */
import { construct, valuesOf } from './field';
import { type Layout, layoutOf, type Message, type MessageClass, taggedMember } from './message';

type Json = Record<string, unknown>;

/** Guards against input that is nested without end, and against messages that hold themselves. */
const maxDepth = 100;
let depth = 0;

function enter(): void {
  if (depth >= maxDepth) throw new RangeError('The message is nested too deeply');
  depth++;
}

/** Reads a message; the base of a family reads as whichever member the type tag names. */
export function readJson<T extends Message>(type: MessageClass<T>, json: unknown): T | undefined {
  if (json === null || typeof json !== 'object') return undefined;
  const declared = layoutOf(type);
  const layout = taggedMember(declared, json as Json) ?? (declared.standsAlone ? declared : undefined);
  return layout && (readFields(layout, json as Json) as T);
}

function readFields(layout: Layout, json: Json): Message {
  const { fields, byKey } = layout;
  const values: unknown[] = new Array(fields.length);
  let next = 0;
  enter();
  try {
    for (const key in json) {
      const value = json[key];
      // Servers write the keys in order, so most of them are where we expect them.
      const field = fields[next]?.key === key ? fields[next] : byKey.get(key);
      if (!field) continue;
      next = field.index + 1;
      if (value !== field.initialJson) values[field.index] = field.kind.fromJson(value);
    }
  } finally {
    depth--;
  }
  return construct(layout.type, values);
}

/** The JSON text. Building an object first, only to turn it into text, would take twice as long. */
export function writeJson(message: Message): string {
  const layout = layoutOf(message.constructor as MessageClass);
  const { fields } = layout;
  const values = valuesOf(message, fields);
  let text = '';
  enter();
  try {
    for (let i = 0; i < fields.length; i++) {
      const field = fields[i]!;
      if (text && values[i] === field.initial) text += field.unchanged;
      else {
        const json = field.kind.toJson(values[i]);
        if (json !== undefined) text += (text ? field.nextKey : field.firstKey) + json;
      }
    }
  } finally {
    depth--;
  }
  return text ? text + layout.jsonEnd : layout.jsonIfEmpty;
}

/** What does not stand for itself in a JSON text: quotes, backslashes, control characters and surrogates. */
const special = /[^ !#-[\]-\ud7ff\ue000-\uffff]/;

/** The JSON text of a text, a number or a flag; null where there is none. */
export function plainJson(value: unknown): string {
  if (typeof value === 'string') return special.test(value) ? JSON.stringify(value) : `"${value}"`;
  if (typeof value === 'number') return Number.isFinite(value) ? `${value}` : 'null';
  return JSON.stringify(value) ?? 'null';
}
