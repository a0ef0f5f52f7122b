import { expect, it } from 'vitest';
import { emptyHistory, forgetClosedTabs, type TabHistory, visitTab } from './tab-history';

const after = (...ids: readonly string[]) => ids.reduce(visitTab, emptyHistory);
const at = (index: number, history: TabHistory) => ({ ...history, index });

it.each<[string, TabHistory, TabHistory]>([
  ['one visit after the other', after('a', 'b', 'b', 'a'), { ids: ['a', 'b', 'a'], index: 2 }],
  ['a new way after going back', visitTab(at(0, after('a', 'b', 'c')), 'd'), { ids: ['a', 'd'], index: 1 }],
  [
    'two closed tabs on the way',
    forgetClosedTabs(after('a', 'b', 'c'), new Set(['c'])),
    { ids: ['c'], index: 0 },
  ],
  [
    'a closed tab on the way forward',
    forgetClosedTabs(at(0, after('a', 'b', 'c')), new Set(['a', 'c'])),
    { ids: ['a', 'c'], index: 0 },
  ],
  [
    'a tab that would follow on itself',
    forgetClosedTabs(after('a', 'b', 'a', 'c'), new Set(['a', 'c'])),
    { ids: ['a', 'c'], index: 1 },
  ],
  ['no tab left', forgetClosedTabs(after('a', 'b'), new Set()), { ids: [], index: -1 }],
])('remembers %s', (_, history, expected) => expect(history).toEqual(expected));
