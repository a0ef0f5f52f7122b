import { VcardScannerClientService } from '../../../api/clients/functions';
import type { ApiClientService } from '../../../api/contract/api-client';
import type { VcardScannerResponse } from '../../../api/messages/contacts';
import { getLogger } from '../../../foundation/contract/logging';

const log = getLogger('BusinessCards');
const longestText = 10_000;

/** Lets the server find a company and a person in a text; nothing when it can't, or may not. */
export async function readCard(
  api: ApiClientService,
  text: string,
): Promise<VcardScannerResponse | undefined> {
  const card = text.trim();
  if (!card || card.length > longestText) return undefined;
  try {
    return await new VcardScannerClientService(api).scan(card);
  } catch (error) {
    log.reason('Read a business card', error)();
    return undefined;
  }
}
