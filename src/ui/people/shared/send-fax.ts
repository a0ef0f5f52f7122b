import { inject } from '@angular/core';
import { LayoutManager } from '../../shell/contract/layout';
import { RightsService } from '../../shell/contract/rights';
import { sendFaxApp } from '../../timeline/contract/apps';

/** Offers to send a document to a number; nothing for users without a fax device. */
export function injectSendFax(): ((targetNumber: string) => void) | undefined {
  const layout = inject(LayoutManager, { optional: true });
  const canFax = inject(RightsService, { optional: true })?.hasRight('AccessFax2Mail');
  if (!layout || !canFax) return undefined;
  return (targetNumber) =>
    void layout.openPopup(undefined, `fax-${targetNumber}`, sendFaxApp, { targetNumber });
}
