import { inject } from '@angular/core';
import { sendFaxApp } from '#features/timeline/contract/apps';
import { LayoutManager } from '#ui/frame/contract/layout';
import { RightsService } from '#ui/frame/contract/rights';

/** Offers to send a document to a number; nothing for users without a fax device. */
export function injectSendFax(): ((targetNumber: string) => void) | undefined {
  const layout = inject(LayoutManager, { optional: true });
  const canFax = inject(RightsService, { optional: true })?.hasRight('AccessFax2Mail');
  if (!layout || !canFax) return undefined;
  return (targetNumber) =>
    void layout.openPopup(undefined, `fax-${targetNumber}`, sendFaxApp, { targetNumber });
}
