import type { Data } from '#api/contract/messages';
import { Fax } from '#api/messages/devices';
import type { RouteSettings } from '#api/messages/routes';
import type { VoipSettingsInfoResponse } from '#api/messages/telephony-settings';

type Telephony = Partial<
  Pick<Data<VoipSettingsInfoResponse>, 'dnd' | 'routeSettings' | 'devices' | 'groupDevices'>
>;

/** Nobody talks on a line that only leads to a fax. */
export function isFaxLine(
  { deviceSettings = [] }: Data<RouteSettings>,
  { devices = [], groupDevices = [] }: Telephony,
): boolean {
  const faxes = new Set([...devices, ...groupDevices].flatMap((one) => (one instanceof Fax ? one.id : [])));
  return deviceSettings.length > 0 && deviceSettings.every(({ deviceId }) => faxes.has(deviceId));
}

const isQuiet = ({ dnd, deviceSettings = [] }: Data<RouteSettings>) =>
  dnd || (deviceSettings.length > 0 && deviceSettings.every((device) => device.dnd));

/** On which lines no call rings: each can be silenced alone, whatever the person's own state says. */
export function quietLines(telephony: Telephony): 'None' | 'Some' | 'All' {
  const lines = (telephony.routeSettings ?? []).filter((line) => !isFaxLine(line, telephony));
  if (!lines.length) return telephony.dnd ? 'All' : 'None';
  if (lines.every(isQuiet)) return 'All';
  return lines.some(isQuiet) ? 'Some' : 'None';
}
