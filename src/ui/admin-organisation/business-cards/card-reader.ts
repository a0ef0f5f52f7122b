import { VcardScannerClientService } from '../../../api/clients/functions';
import type { ApiClientService } from '../../../api/contract/api-client';
import type { VcardScannerResponse } from '../../../api/messages/contacts';
import { getLogger } from '../../../foundation/contract/logging';
import { LruCache } from '../../../foundation/lru-cache';

const log = getLogger('BusinessCards');
const longestText = 10_000;
/** Whoever goes back to a card finds it at once. */
const known = new LruCache<string, VcardScannerResponse>(100, 5 * 60_000);

/** Lets the server find a company and a person in a text; nothing when it can't, or may not. */
export async function readCard(
  api: ApiClientService,
  text: string,
): Promise<VcardScannerResponse | undefined> {
  const card = text.trim();
  if (!card || card.length > longestText) return undefined;
  try {
    const found = known.get(card) ?? (await new VcardScannerClientService(api).scan(card));
    known.set(card, found);
    return found;
  } catch (error) {
    log.reason('Read a business card', error)();
    return undefined;
  }
}
