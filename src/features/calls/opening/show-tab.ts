import { untracked } from '@angular/core';
import type { LayoutManager } from '#ui/frame/contract/layout';
import type { TypeRegistryService } from '#ui/frame/contract/type-registry';
import { activeCallsApp } from '../contract/open-active-calls';

/** Brings the calls into the center; "back" leads to what was there, until the user goes elsewhere. */
export async function showTab(
  layout: LayoutManager,
  types: Pick<TypeRegistryService, 'getAppType'>,
): Promise<void> {
  await layout.awaitFullyLoaded();
  const type = types.getAppType(activeCallsApp);
  if (!type) return;
  const before = layout.centerAppRef();
  const app = layout.getAppRef(activeCallsApp) ?? (await layout.openApp('Center', activeCallsApp, type));
  if (!app) return;
  if (before === app) {
    // In a small window, something else may lie over the center.
    if (!untracked(app.layoutInfo).visible) app.focus();
    return;
  }
  app.backToTarget.set(before);
  let wasShown = layout.centerAppRef() === app;
  const remove = layout.onCenterAppRefChange.on((center) => {
    if (center !== app && !wasShown) return;
    wasShown = true;
    if (center === app) return;
    app.backToTarget.set(undefined);
    remove();
  });
  app.focus();
}
