import { inject } from '@angular/core';
import { DesktopShellFlags, MobileNativeHelper } from '../../../foundation/platform/shell';
import { CcHelperService } from '../../callcenter/contract/configs';
import { dataEventToSignal } from '../../shell/contract/signals';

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
