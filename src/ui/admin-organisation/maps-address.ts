/*
 * Joins the filled parts of an address into one line of text and turns that into a link to an
 * OpenStreetMap search.
 */
import type { Address } from '../../api/messages/contacts';
import { getLogger } from '../../foundation/contract/logging';

const log = getLogger('MapsAddress');
const mapSearch = 'https://www.openstreetmap.org/search?query=';

export function getCombinedAddress(address: Address | undefined): string | undefined {
  if (!address) return undefined;
  const { country, postalCode, location, streetAndNumber } = address;
  // Blank parts drop out before joining, so a missing one leaves no gap: 'DE', '', 'Berlin' gives
  // 'DE Berlin'.
  return [country, postalCode, location, streetAndNumber].filter((part) => part?.trim()).join(' ');
}

/** Where a map shows the address. */
export function getMapsAddress(address: Address | undefined): string | undefined {
  const text = getCombinedAddress(address);
  return text === undefined ? undefined : linkFor(text);
}

function linkFor(text: string): string | undefined {
  try {
    // encodeURIComponent throws on a lone surrogate; the caller then gets no link instead of an
    // error.
    return mapSearch + encodeURIComponent(text);
  } catch (error) {
    log.w('Could not encode URI', error)();
    return undefined;
  }
}
