/** One of the user's cards, as far as its place depends on it. */
interface OrderedCard {
  readonly id: string;
  /** The lowest comes first: the talk, then whom the user calls, who rings, who waits, and what is over. */
  readonly rank: number;
  readonly isOver: boolean;
  /** The user has opened something with it. */
  readonly isOpen: boolean;
}

export interface Order {
  /** The id of the card at the top, which is a line, too, where there is no room for more. */
  readonly top?: string;
  readonly isLarge: boolean;
  /** Those at the lower end, from above. */
  readonly lines: readonly string[];
}

export interface Moment {
  /** In the order in which they have begun. */
  readonly cards: readonly OrderedCard[];
  /** To which the user has turned last. */
  readonly leads: string | undefined;
  /** The pointer is there, or a menu is open. */
  readonly isSteady: boolean;
  /** What went wrong has its room before the large card. */
  readonly hasProblem: boolean;
  /** Whether a large card has room above so many lines, also with all of its buttons. */
  readonly hasRoom: (lines: number, withTools: boolean) => boolean;
}

const orderAnew = ({ cards, leads, hasRoom }: Moment, before?: string): Order => {
  // Whom the user puts on hold stays there, though others have waited for longer.
  const stays = ({ id }: OrderedCard) => Number(id === before);
  const top = leads ?? cards.toSorted((a, b) => a.rank - b.rank || stays(b) - stays(a))[0]?.id;
  const others = cards.filter(({ id }) => id !== top).toReversed();
  const lines = hasRoom(others.length, false) ? others : others.filter(({ isOver }) => !isOver);
  return { top, isLarge: hasRoom(lines.length, false), lines: lines.map(({ id }) => id) };
};

/** Under the pointer, only what the user does moves a card: the one to which they turn changes places with the large one. */
export function orderCards(now: Moment, last?: Order): Order {
  const { cards, hasProblem, hasRoom, leads } = now;
  const anew = orderAnew(now, last?.top);
  // What is over stays as it was until it goes.
  const isSteady = now.isSteady || (!!last?.top && cards.every(({ isOver }) => isOver));
  if (!isSteady || !last) return anew;
  const ids = cards.map(({ id }) => id);
  // Without a call at the top, the pointer is on a message there.
  const { top: before = '', isLarge, lines } = last;
  const stays = (!before || ids.includes(before)) && (!leads || leads === before);
  const top = stays ? before : anew.top;
  const kept = lines.map((id) => (id === top ? before : id)).filter((id) => ids.includes(id));
  for (const { id, isOpen, isOver } of cards) {
    if (id === top || kept.includes(id) || (isOver && !isOpen)) continue;
    // Where one more would cost the large card a row of buttons, it takes the place of one that is over.
    const over = hasRoom(kept.length + 1, true)
      ? undefined
      : cards.find((card) => kept.includes(card.id) && card.isOver);
    if (over) kept[kept.indexOf(over.id)] = id;
    else kept.unshift(id);
  }
  const isOther = top !== before;
  const fits = (!isOther && !hasProblem) || hasRoom(kept.length, false);
  return { top, isLarge: (isLarge || isOther) && fits, lines: kept };
}
