import { expect, it } from 'vitest';
import type { TimelineCacheResult } from '../contract/timeline';
import { createContainers } from '../service/containers';
import { at, message, told } from '../testing';
import { findPresent } from './message-box';

const changed = message('changed', at(5), { text: 'elf Uhr' });
const shown = (loading = false) =>
  ({
    values: createContainers([message('first', at(1)), changed]),
    sources: new Map([['chat', told([], { loading })]]),
  }) as unknown as TimelineCacheResult;

it.each([
  ['changed', at(5), shown(), 'elf Uhr'],
  ['deleted', at(3), shown(), undefined],
  ['not loaded yet', at(0), shown(), 'not loaded yet'],
  ['not answered yet', at(3), shown(true), 'not answered yet'],
])('knows what has become of a message that is %s', (stableId, date, result, text) => {
  expect(findPresent(message(stableId, date).content, result)?.text).toBe(text);
});
