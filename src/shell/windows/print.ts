import { inject, untracked } from '@angular/core';
import { registerDocumentation } from '#features/documentation/register-documentation';
import { getLogger } from '#foundation/contract/logging';
import { PromiseHelper } from '#foundation/contract/promises';
import { UrlHelper } from '#foundation/platform/url';
import { AppFromUrlOpenerService } from '#ui/frame/contract/url-apps';
import { frameOf } from '../areas/areas';
import { LayoutManagerImpl } from '../layout/layout-manager';

/** The page was opened to print one app, and shows nothing else. */
export const printsPage = UrlHelper.isCurrentQueryParameterTrue('print');

const drawMsecs = 500;

const log = getLogger('Print');

export async function openPrintPage(): Promise<void> {
  const [layout, links] = [inject(LayoutManagerImpl), inject(AppFromUrlOpenerService)];
  registerDocumentation();
  await layout.addArea(frameOf('Center'));
  await links.openAppFromUrl(location.search);
  try {
    const element = () => untracked(layout.centerAppRef)?.elementRef.nativeElement;
    await PromiseHelper.cyclicBoolCheck(() => (element()?.offsetHeight ?? 0) > 0);
    await PromiseHelper.delay(drawMsecs);
    window.print();
  } catch (error) {
    log.reason('Open print', error)();
  }
}
