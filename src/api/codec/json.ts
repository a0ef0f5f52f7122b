/** The JSON form of every message, derived from its declaration. */
import { type Layout, layoutOf, type Message, type MessageClass, type Tag } from './message';

type Json = Record<string, unknown>;

/** Guards against input that is nested without end, and against messages that hold themselves. */
const maxDepth = 100;
let depth = 0;

function nested<T>(convert: () => T): T {
  if (depth >= maxDepth) throw new RangeError('The message is nested too deeply');
  depth++;
  try {
    return convert();
  } finally {
    depth--;
  }
}

/** Reads a message; the base of a family reads as whichever member the type tag names. */
export function readJson<T extends Message>(type: MessageClass<T>, json: unknown): T | undefined {
  if (json === null || typeof json !== 'object') return undefined;
  const declared = layoutOf(type);
  const layout = taggedMember(declared, json as Json) ?? (declared.standsAlone ? declared : undefined);
  return layout && (readFields(layout, json as Json) as T);
}

function taggedMember(layout: Layout, json: Json): Layout | undefined {
  for (const member of layout.members) {
    const found = isTagged(json, member.tag) ? member : taggedMember(member, json);
    if (found) return found;
  }
  return undefined;
}

function isTagged(json: Json, tag: Tag | undefined): boolean {
  for (const key in tag) return json[key] === tag[key];
  return false;
}

function readFields(layout: Layout, json: Json): Message {
  const message = new layout.type() as unknown as Json;
  const { fields } = layout;
  nested(() => {
    for (let i = 0; i < fields.length; i++) {
      const field = fields[i]!;
      const found = json[field.key];
      if (found === undefined) continue; // a missing key leaves the default
      const value = field.kind.fromJson(found);
      if (value !== undefined) message[field.name] = value;
    }
  });
  return message as unknown as Message;
}

const forms = new WeakMap<Layout, Json>();

/**
 * An object with all keys in their order, the tag last; every written message starts as a copy of it. It must come out
 * of JSON.parse: an object that gets its many keys one by one is kept as a slow table.
 */
function formOf(layout: Layout): Json {
  const keys = layout.fields.map(({ key }) => [key, null]);
  const form = JSON.parse(JSON.stringify({ ...Object.fromEntries(keys), ...layout.tag })) as Json;
  forms.set(layout, form);
  return form;
}

export function writeJson(message: Message): Json {
  const layout = layoutOf(message.constructor as MessageClass);
  const json = { ...(forms.get(layout) ?? formOf(layout)) };
  const { fields } = layout;
  nested(() => {
    for (let i = 0; i < fields.length; i++) {
      const { kind, key, name } = fields[i]!;
      json[key] = kind.toJson((message as unknown as Json)[name]);
    }
  });
  return json;
}
