import { inject } from '@angular/core';
import { CcHelperService } from '#features/callcenter/contract/configs';
import { NavigationService } from '#ui/frame/contract/navigation';
import { dataEventToSignal } from '#ui/frame/contract/signals';
import { programs } from '../content/programs';

/** What `:::customPermission{name=desktop}` may ask for. */
export function namedConditions(): (name: unknown) => boolean {
  const dashboards = inject(CcHelperService, { optional: true });
  const allowed = dashboards && dataEventToSignal(dashboards.callCenterDashboardAccessAllowed);
  const navigation = inject(NavigationService, { optional: true });
  const conditions: Readonly<Record<string, () => boolean>> = {
    callCenterDashboardAccessAllowed: () => !!allowed?.(),
    chat: () => !!navigation?.hasChatUser(),
  };
  return (name) => programs[String(name)] ?? conditions[String(name)]?.() ?? false;
}
