import { expect, it } from 'vitest';
import type { ImportProgress } from '#host/contract/addressbooks';
import { getImportProgressPercent } from './import-progress';

const running: ImportProgress = {
  status: 'Running',
  currentAddressbooks: [],
  completedAddressbooks: 1,
  entriesInCompletedAddressbooks: 200,
  importedInThisAddressbook: 92,
  estimatedEntries: 1000,
  addressbookCount: 2,
};

it.each<[string, number | undefined, Partial<ImportProgress>]>([
  ['rounded up', 30, {}],
  [
    'nothing before the first contact',
    undefined,
    { entriesInCompletedAddressbooks: 0, importedInThisAddressbook: 0 },
  ],
  ['nothing when there are more than expected', undefined, { estimatedEntries: 30 }],
  ['nothing without an estimate', undefined, { estimatedEntries: 0 }],
  ['nothing after the end', undefined, { status: 'Done' }],
])('the progress of an import: %s', (_case, expected, change) => {
  expect(getImportProgressPercent({ ...running, ...change })).toBe(expected);
});
