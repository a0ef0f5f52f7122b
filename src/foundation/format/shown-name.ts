/** They turn the direction of writing, so that a name reads as something else, and all that follows with it. */
const turns = /[\u202A-\u202E\u2066-\u2069]/g;
/** Accents that are piled on a letter cover the lines above it; no language needs more than three. */
const piles = /(?<=\p{M}{3})[\u0300-\u036F\u1AB0-\u1AFF\u1DC0-\u1DFF\u20D0-\u20FF]+/gu;
/** The time to lay out a line grows with the square of its length. */
const longest = 2000;
const visible = /[^\p{Default_Ignorable_Code_Point}\p{White_Space}\p{Cc}\u2800]/u;

/** A name as it may be shown, whoever has chosen it; empty when nothing of it can be seen. */
export function shownName(name: string | undefined): string {
  const shown = (name ?? '').slice(0, longest).replace(turns, '').replace(piles, '');
  return visible.test(shown) ? shown : '';
}
