import { describe, expect, it } from 'vitest';
import { cyrb53 } from './cyrb53';
import { rttMessageEntry, updateMessageList } from './rtt-messages';

it.each([
  ['a', 0, 7929297801672961],
  ['revenue', 0, 8309097637345594],
  ['revenue', 1, 8697026808958300],
])('the hash of %s with seed %s is the published one', (text, seed, hash) => {
  expect(cyrb53(text, seed)).toBe(hash);
});

describe('texts written during a call', () => {
  const write = (sender: number, text: string, finished = false) =>
    rttMessageEntry({ localTimestamp: 9, sender, messageId: 3, timestamp: 5, finished, text });

  it('grow in their place', () => {
    const [first, other] = [write(0, 'H'), write(1, 'Hm')];
    expect(first.uniqueId).toBe(`3.0.5.${cyrb53('H')}`);
    const both = updateMessageList(other, updateMessageList(first, []));
    expect(updateMessageList(write(0, 'Hello', true), both)).toEqual([
      { ...first, text: 'Hello', finished: true },
      other,
    ]);
  });
});
