import type { Kind } from './field';

/** The members by name; each one's value is its name. */
export type Enumeration<Member extends string> = { readonly [M in Member]: M } & {
  readonly kind: Kind<Member>;
};

/** The type of the members: `type StreamType = MemberOf<typeof StreamType>`. */
export type MemberOf<E> = Exclude<keyof E, 'kind'>;

/**
 * Declares an enumeration. Members are numbered from 0 in the binary form, or as stated: `{ Unlock: 1 }`. In JSON they
 * travel as their names, or as the given codes.
 */
export function enumeration<const Member extends string>(
  name: string,
  members: readonly Member[] | Readonly<Record<Member, number>>,
  codes: Partial<Readonly<Record<Member, string>>> = {},
): Enumeration<Member> {
  const numbers = new Map<Member, number>(
    Array.isArray(members)
      ? members.map((member, i) => [member, i])
      : (Object.entries(members) as [Member, number][]),
  );
  const byNumber = new Map([...numbers].map(([member, number]) => [number, member]));
  const texts = new Map([...numbers.keys()].map((member) => [member, codes[member] ?? member]));
  const jsons = new Map([...texts].map(([member, text]) => [member, JSON.stringify(text)]));
  const byText = new Map<unknown, Member>([...texts].map(([member, text]) => [text, member]));

  const kind: Kind<Member> = {
    name,
    fromJson: (json) => byText.get(json),
    toJson(value) {
      if (value == null) return undefined;
      const json = jsons.get(value);
      if (json === undefined) throw new Error(`Unknown enum value of ${name}: ${value}`);
      return json;
    },
    equals: (a, b) => a === b,
    copy: (value) => value ?? undefined,
    sample: (sampler) => [...texts.keys()][sampler.next() % texts.size],
    wire: 0,
    read: (from) => byNumber.get(from.uint32()),
    write(to, tag, value) {
      const number = numbers.get(value);
      if (number === undefined) return;
      to.uint32(tag);
      to.uint32(number);
    },
  };
  const names = Object.fromEntries([...numbers.keys()].map((member) => [member, member]));
  return Object.freeze(Object.defineProperty(names, 'kind', { value: kind })) as Enumeration<Member>;
}
