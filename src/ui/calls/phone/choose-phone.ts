import type { Data, SipPhone } from '../../../api/contract/messages';
import type { RouteSettings } from '../../../api/messages/routes';
import type { AvailableCallDeviceSettings, CallDeviceSettings } from '../contract/call-control-settings';

type Phone = Data<SipPhone>;
type Available = Pick<AvailableCallDeviceSettings, 'webRtcSipPhones'>;

/** The phones that this client can be. */
export function getWebRtcSipPhones(
  { webRtcEnabledSipPhones: enabled }: Pick<CallDeviceSettings, 'webRtcEnabledSipPhones'>,
  { webRtcSipPhones: all }: Available,
  { phoneShell = false, onlyAppDevices = false } = {},
): readonly Phone[] {
  const mobile = phoneShell ? all.filter(({ mobileAppDevice }) => mobileAppDevice) : [];
  const desktop = all.filter(({ appDevice }) => appDevice);
  return [enabled, mobile, desktop].find((phones) => phones.length) ?? (onlyAppDevices ? [] : all);
}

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
