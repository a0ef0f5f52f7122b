import { inject } from '@angular/core';
import { CcHelperService } from '#features/callcenter/contract/configs';
import { DesktopShellFlags, MobileNativeHelper } from '#foundation/platform/shell';
import { dataEventToSignal } from '#ui/frame/contract/signals';

/** What `:::customPermission{name=desktop}` may ask for. */
export function namedConditions(): (name: unknown) => boolean {
  const dashboards = inject(CcHelperService, { optional: true });
  const allowed = dashboards && dataEventToSignal(dashboards.callCenterDashboardAccessAllowed);
  const conditions: Readonly<Record<string, () => boolean>> = {
    callCenterDashboardAccessAllowed: () => !!allowed?.(),
    desktop: () => DesktopShellFlags.desktopHost,
    phone: () => MobileNativeHelper.mobileNative,
    browser: () => !DesktopShellFlags.desktopHost && !MobileNativeHelper.mobileNative,
  };
  return (name) => conditions[String(name)]?.() ?? false;
}
