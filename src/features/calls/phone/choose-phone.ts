import type { Data, SipPhone } from '#api/contract/messages';
import type { RouteSettings } from '#api/messages/routes';
import type { CallDeviceSettings } from '../contract/call-control-settings';

type Phone = Data<SipPhone>;

/** Its text, and behind it ".instruction", is shown to the user. */
export type PhoneWarning = 'warn.sipPhone.notAvailable' | 'warn.sipPhone.chosenOffline';

/** The phone from which a call starts, or why there is none. */
export function choosePhone(
  phones: readonly Phone[],
  settings: Pick<CallDeviceSettings, 'webRtcSelectedPhone' | 'activeRouteId'>,
  routes: readonly Data<RouteSettings>[] = [],
): Phone | PhoneWarning {
  const [first] = phones;
  if (!first) return 'warn.sipPhone.notAvailable';
  const find = (wanted: number | undefined) => phones.find(({ id }) => id === wanted);
  const { webRtcSelectedPhone: selected, activeRouteId } = settings;
  if (selected) return find(selected.id) ?? 'warn.sipPhone.chosenOffline';
  const route = activeRouteId ? routes.find(({ routeId }) => routeId === activeRouteId) : undefined;
  const [onRoute] = route?.deviceSettings?.flatMap(({ deviceId }) => find(deviceId) ?? []) ?? [];
  return onRoute ?? first;
}
