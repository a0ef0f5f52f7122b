import type { Data } from '#api/contract/messages';
import type { DeviceSettings } from '#api/messages/call-actions';
import type { RouteSettings } from '#api/messages/routes';
import { DialTargetDisplayHelper } from '#features/calls/shared/dial-target';
import type { EntityDisplayService } from '#ui/frame/contract/entity-display';

export interface ActiveRouteOption {
  readonly value: number;
  readonly label: string;
  /** Of a style class. */
  readonly icon: string;
}

/** With which line the user can call, by name: the own ones, then those of groups, and last what only takes faxes. */
export function toActiveRouteOptions(
  routes: readonly Data<RouteSettings>[] | undefined,
  displays: Pick<EntityDisplayService, 'get' | 'getCssIcon'>,
): ActiveRouteOption[] {
  const isFax = ({ deviceId }: Data<DeviceSettings>) => displays.get('Device', deviceId)?.type === 'Fax';
  const named = (routes ?? []).map(({ routeId, route, deviceSettings: devices = [] }) => {
    const display = displays.get('Route', routeId);
    const name = display?.fullDisplay || route?.name || String(routeId);
    const isPersonal = display?.type === 'PersonRoute' || !!(route && 'personId' in route);
    const number = route?.internalNumber || route?.preferredIdentity;
    return {
      value: routeId,
      label: number ? `${name} (${number})` : name,
      icon: DialTargetDisplayHelper.getRouteIconCss(displays, routeId),
      rank: devices.length && devices.every(isFax) ? 2 : isPersonal ? 0 : 1,
    };
  });
  return named
    .sort((a, b) => a.rank - b.rank || a.label.localeCompare(b.label))
    .map(({ value, label, icon }) => ({ value, label, icon }));
}
