/** The protobuf form of every message, derived from its declaration. */
import { construct, type Field, valuesOf } from './field';
import { type Layout, layoutOf, type Message, type MessageClass } from './message';
import type { Reader, Writer } from './wire';

/** A member of a family travels as its root's message, which holds the next level's message, and so on. */
const levelsOf = (layout: Layout): Layout[] => (layout.base ? [...levelsOf(layout.base), layout] : [layout]);

/** Reads up to `end`; an earlier occurrence of the same message is continued. */
export function readMessage(
  type: MessageClass,
  from: Reader,
  end: number,
  present?: Message,
): Message | undefined {
  const wanted = layoutOf(type);
  const levels = wanted.base ? levelsOf(wanted) : [wanted];
  const root = levels[0]!;
  const concrete = root.members.length ? concreteLayout(root, from, end) : root;
  const fits = concrete ? isOrDerives(concrete, wanted) : false;
  if (!concrete || !fits) {
    from.pos = end;
    return undefined;
  }
  const values: unknown[] =
    present?.constructor === concrete.type
      ? valuesOf(present, concrete.fields).map((value) => value ?? null)
      : new Array(concrete.fields.length);
  readLevel(root, concrete, values, from, end);
  return construct(concrete.type, values);
}

const isOrDerives = (layout: Layout, from: Layout): boolean =>
  layout === from || (!!layout.base && isOrDerives(layout.base, from));

/** Looks ahead for the member that names the class; of several the last one counts. */
function concreteLayout(layout: Layout, from: Reader, end: number): Layout | undefined {
  const start = from.pos;
  let found: Layout | undefined;
  while (from.pos < end) {
    const tag = from.uint32();
    const member = memberOf(layout, tag);
    if (!member) {
      from.skip(tag);
      continue;
    }
    const memberEnd = from.enter();
    found = member.members.length ? concreteLayout(member, from, memberEnd) : member;
    from.pos = memberEnd;
    from.leave(memberEnd);
  }
  from.pos = start;
  return found ?? (layout.standsAlone ? layout : undefined);
}

const memberOf = (layout: Layout, tag: number): Layout | undefined =>
  layout.members.find(({ memberNumber }) => ((memberNumber << 3) | 2) === tag);

function readLevel(level: Layout, concrete: Layout, values: unknown[], from: Reader, end: number): void {
  while (from.pos < end) {
    const tag = from.uint32();
    const field = level.byNumber[tag >>> 3];
    if (field?.tag === tag) {
      values[field.index] = field.kind.read(from, values[field.index] ?? undefined) ?? null;
      continue;
    }
    const member = level === concrete ? undefined : memberOf(level, tag);
    if (member && isOrDerives(concrete, member)) {
      const memberEnd = from.enter();
      readLevel(member, concrete, values, from, memberEnd);
      from.leave(memberEnd);
    } else {
      // Of several members only the last one counts, with nothing of those before.
      if (member) values.fill(undefined, level.fields.length);
      from.skip(tag);
    }
  }
}

export function writeMessage(to: Writer, message: Message): void {
  const layout = layoutOf(message.constructor as MessageClass);
  const values = valuesOf(message, layout.fields);
  if (layout.base) writeLevels(to, values, levelsOf(layout), 0);
  else writeFields(to, values, layout.own);
  const { derivedId } = layout.type;
  if (derivedId) writeDerivedId(to, derivedId, message);
}

function writeDerivedId(to: Writer, number: number, message: Message): void {
  const { serializedId } = message as { readonly serializedId?: unknown };
  if (serializedId === undefined) return;
  to.uint32(number << 3);
  to.sint(Number(serializedId));
}

function writeLevels(to: Writer, values: readonly unknown[], levels: readonly Layout[], depth: number): void {
  const next = levels[depth + 1];
  if (next) {
    to.uint32((next.memberNumber << 3) | 2);
    const start = to.begin();
    writeLevels(to, values, levels, depth + 1);
    to.end(start);
  }
  writeFields(to, values, levels[depth]!.own);
}

function writeFields(to: Writer, values: readonly unknown[], fields: readonly Field[]): void {
  for (let i = 0; i < fields.length; i++) {
    const field = fields[i]!;
    const value = values[field.index];
    if (value != null) field.kind.write(to, field.tag, value);
  }
}
