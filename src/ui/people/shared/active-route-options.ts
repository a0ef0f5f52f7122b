import type { Data } from '../../../api/contract/messages';
import type { RouteSettings } from '../../../api/messages/routes';
import { getRouteIconCss } from '../../calls/shared/dial-target';
import type { EntityDisplayService } from '../contract/entity-display';

export interface ActiveRouteOption {
  readonly value: number;
  readonly label: string;
  /** Of a style class. */
  readonly icon: string;
}

/** With which line the user can call: the own lines before those of groups, by name. */
export function toActiveRouteOptions(
  routes: readonly Data<RouteSettings>[] | undefined,
  displays: Pick<EntityDisplayService, 'get' | 'getCssIcon'>,
): ActiveRouteOption[] {
  const named = (routes ?? []).map(({ routeId, route }) => {
    const display = displays.get('Route', routeId);
    const name = display?.fullDisplay || route?.name || String(routeId);
    const number = route?.internalNumber || route?.preferredIdentity;
    return {
      value: routeId,
      label: number ? `${name} (${number})` : name,
      icon: getRouteIconCss(displays, routeId),
      isPersonal: display?.type === 'PersonRoute' || !!(route && 'personId' in route),
    };
  });
  return named
    .sort((a, b) => Number(b.isPersonal) - Number(a.isPersonal) || a.label.localeCompare(b.label))
    .map(({ value, label, icon }) => ({ value, label, icon }));
}
