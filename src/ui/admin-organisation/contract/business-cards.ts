import { VcardScannerClientService } from '../../../api/clients/functions';
import type { ApiClientService } from '../../../api/contract/api-client';
import type { AppType } from '../../shell/contract/layout';

export interface BusinessCardSettings {
  /** As it stands on the card; the user enters it when there is none. */
  readonly text?: string;
}

/** Makes a company and a person out of what is written on a business card. */
export const businessCardApp: AppType<BusinessCardSettings> = {
  name: 'VcardScannerApp',
  load: () => import('../business-cards/business-card.component').then((file) => file.BusinessCardComponent),
  createSettings: () => ({}),
};

let allowed: Promise<boolean> | undefined;

/** Whether the server reads cards for this user; asked once in a window. */
export function mayReadCards(api: ApiClientService): Promise<boolean> {
  allowed ??= new VcardScannerClientService(api).scan('').then(
    () => true,
    () => false,
  );
  return allowed;
}
