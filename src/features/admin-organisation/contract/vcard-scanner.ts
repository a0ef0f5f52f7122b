import { Injectable, inject } from '@angular/core';
import { VcardScannerClientService } from '#api/clients/functions';
import { ApiClientService } from '#api/contract/api-client';
import type { VcardScannerResponse } from '#api/messages/contacts';
import { getLogger } from '#foundation/contract/logging';
import { LruCache } from '#foundation/lru-cache';
import { AccessCheckerService } from '#ui/frame/contract/access-checker';
import type { AppType } from '#ui/frame/contract/layout';

export interface VcardScannerAppSettings {
  /** As it stands on the card; the user enters it when there is none. */
  readonly text?: string;
}

/** Makes a company and a person out of what is written on a business card. */
export const vcardScannerApp: AppType<VcardScannerAppSettings> = {
  name: 'VcardScannerApp',
  load: () =>
    import('../vcard-scanner/vcard-scanner-app.component').then((file) => file.VcardScannerAppComponent),
  createSettings: () => ({}),
};

const log = getLogger('VcardScanner');
const longestText = 10_000;

/** Lets the server find a company and a person in the text of a business card. */
@Injectable({ providedIn: 'root' })
export class VcardScannerHelper {
  private readonly scanner = new VcardScannerClientService(inject(ApiClientService));
  private readonly features = inject(AccessCheckerService);
  private isAllowed?: Promise<boolean>;
  /** Whoever goes back to a card finds it at once. */
  private readonly known = new LruCache<string, VcardScannerResponse>(100, 5 * 60_000);

  /** Only an attempt shows whether the server does it for this user. */
  async allowed(): Promise<boolean> {
    if (!this.features.isEnabled({ name: 'VcardScannerClientService' })) return false;
    this.isAllowed ??= this.scanner.scan('').then(
      () => true,
      () => false,
    );
    return this.isAllowed;
  }

  /** Nothing when the server finds nobody, or may not be asked. */
  async scan(text: string): Promise<VcardScannerResponse | undefined> {
    const card = text.trim();
    if (!card || card.length > longestText || !(await this.allowed())) return undefined;
    try {
      const found = this.known.get(card) ?? (await this.scanner.scan(card));
      this.known.set(card, found);
      return found;
    } catch (error) {
      log.reason('Scan', error)();
      return undefined;
    }
  }
}
