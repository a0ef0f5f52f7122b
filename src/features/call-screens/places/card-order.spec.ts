import { expect, it } from 'vitest';
import { type Moment, type Order, orderCards } from './card-order';

const ranks = { open: 0, rings: 2, held: 3, over: 4 };

/**
 * "1:held 2:open" are calls that began one after the other; "@" says that the pointer is there, "!" that something went wrong.
 */
function momentOf(text: string, room: number): Moment {
  const [, signs = '', calls = ''] = /^([@!]*)(.*)/.exec(text)!;
  const cards = calls.split(' ').flatMap((word) => {
    const [id, state] = word.split(':') as [string, keyof typeof ranks];
    return id ? { id, rank: ranks[state], isOver: state === 'over', isOpen: false } : [];
  });
  const hasProblem = signs.includes('!');
  return {
    cards,
    leads: cards.find(({ rank }) => !rank)?.id,
    isSteady: signs.includes('@'),
    hasProblem,
    hasRoom: (lines, withTools) => lines + Number(withTools) + 2 * Number(hasProblem) <= room,
  };
}

it.each<[string, number, ...(readonly [string, string])[]]>([
  ['the talk, and the others with the newest on top', 9, ['1:held 2:open 3:rings 4:rings', '2* 4 3 1']],
  ['whoever has rung for longest', 9, ['1:held 2:rings 3:rings', '2* 3 1']],
  ['whom the user has put on hold last', 9, ['1:held 2:open', '2* 1'], ['1:held 2:held', '2* 1']],
  ['a line where there is no room for more', 0, ['1:open 2:rings', '1 2']],
  ['calls that are over go before that', 1, ['1:open 2:rings 3:over', '1* 2']],
  [
    'under the pointer, others move no card',
    9,
    ['1:held 2:rings 3:rings', '2* 3 1'],
    ['@1:held 2:over 3:rings 4:rings', '2* 4 3 1'],
    ['1:held 3:rings 4:rings', '3* 4 1'],
  ],
  [
    'whoever the user talks to next changes places with the large card',
    9,
    ['1:open 2:rings 3:rings', '1* 3 2'],
    ['@1:held 2:rings 3:open', '3* 1 2'],
    ['@1:open 2:rings 3:held', '1* 3 2'],
    ['@1:over 2:rings 3:held 4:open', '4* 3 2'],
  ],
  [
    'who calls takes the place of one that is over before the buttons of the talk move',
    2,
    ['1:open 2:rings 3:rings', '1* 3 2'],
    ['@1:open 2:over 3:rings 4:rings', '1* 3 4'],
  ],
  [
    'who calls while the pointer is on a message comes below it',
    9,
    ['@', ''],
    ['@1:rings', '1'],
    ['1:rings', '1*'],
  ],
  [
    'what went wrong has its room before the large card, also under the pointer',
    2,
    ['1:open 2:rings', '1* 2'],
    ['@!1:open 2:rings', '1 2'],
    ['@1:open 2:rings', '1 2'],
    ['1:open 2:rings', '1* 2'],
  ],
])('the order of the cards: %s', (_case, room, ...steps) => {
  let last: Order | undefined;
  for (const [text, expected] of steps) {
    last = orderCards(momentOf(text, room), last);
    const { top, isLarge, lines } = last;
    expect([top && `${top}${isLarge ? '*' : ''}`, ...lines].filter(Boolean).join(' ')).toBe(expected);
  }
});
