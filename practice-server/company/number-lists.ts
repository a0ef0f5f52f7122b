/*
 * Puts three sample number lists into the store, for advertising calls, surveys and key customers,
 * each owned by the same tenant and company. Only the last one sets a list type, Vip.
 */
import { NumberList } from '#api/messages/numbers';
import type { EntityStore } from '../entities/store';
import { companyId, tenantId } from './ids';

/** Whom the lines turn away, and whom they let through first. */
export function addNumberLists(store: EntityStore): void {
  const owner = { tenantId, companyId };
  store.put(
    'NumberList',
    NumberList.of({
      ...owner,
      id: 951,
      name: 'Werbeanrufe',
      plaintextNumbers: '+49 30 5550100\n+49 40 5550100',
    }),
  );
  // Hangs below the first list through parentsIds, so 951 here must stay equal to that list's id.
  store.put(
    'NumberList',
    NumberList.of({
      ...owner,
      id: 952,
      name: 'Umfragen',
      plaintextNumbers: '+49 89 55501*',
      parentsIds: [951],
    }),
  );
  store.put(
    'NumberList',
    NumberList.of({
      ...owner,
      id: 953,
      name: 'Großkunden',
      numberListType: 'Vip',
      plaintextNumbers: '+49 69 5550188',
    }),
  );
}
