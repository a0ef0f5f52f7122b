import { inject } from '@angular/core';
import { PhonenumberHelper } from '#foundation/contract/phone-numbers';
import { LayoutManager } from '#ui/frame/contract/layout';
import { RightsService } from '#ui/frame/contract/rights';
import { addToContactApp } from '../contract/apps';

/** Any of them lets the user change contacts. */
const contactRights = [
  'AdminSalesTeamCompanys',
  'AdminSalesRefCompanys',
  'WriteOwnCompany',
  'AdminOwnAddressBooks',
] as const;

/** Keeps a number with somebody from the address books. Runs where `inject` works. */
export function injectAddToContact() {
  const layout = inject(LayoutManager);
  const rights = inject(RightsService);
  return {
    canAddToContact: (phoneNumber: string | undefined): boolean =>
      !!phoneNumber?.trim() &&
      !PhonenumberHelper.isSpecialNumber(phoneNumber) &&
      contactRights.some((right) => rights.hasRight(right)),
    open: (phoneNumber: string) =>
      void layout.openPopup(undefined, `addToContact-${phoneNumber}`, addToContactApp, { phoneNumber }),
  };
}
