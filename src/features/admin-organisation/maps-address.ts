import { Injectable } from '@angular/core';
import type { Address } from '#api/messages/contacts';
import { getLogger } from '#foundation/contract/logging';

const log = getLogger('MapsAddress');
const mapSearch = 'https://www.openstreetmap.org/search?query=';

/** Where a map shows an address. */
@Injectable({ providedIn: 'root' })
export class MapsAddressService {
  getCombinedAddress(address: Address | undefined): string | undefined {
    if (!address) return undefined;
    const { country, postalCode, location, streetAndNumber } = address;
    const parts = [country, postalCode, location, streetAndNumber];
    return parts
      .filter((part) => part?.trim())
      .join(' ')
      .trim();
  }

  getMapsAddress(address: Address | undefined): string | undefined {
    const text = this.getCombinedAddress(address);
    if (text === undefined) return undefined;
    try {
      return mapSearch + encodeURIComponent(text);
    } catch (error) {
      log.w('Could not encode URI', error)();
      return undefined;
    }
  }
}
