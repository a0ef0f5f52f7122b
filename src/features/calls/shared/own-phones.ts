import type { Data, SipPhone } from '#api/contract/messages';
import type { AvailableCallDeviceSettings, CallDeviceSettings } from '../contract/call-control-settings';

/** The phones that this client can be: those that the user has chosen, or else those that administrators mean for it. */
export function getWebRtcSipPhones(
  { webRtcEnabledSipPhones: enabled }: Pick<CallDeviceSettings, 'webRtcEnabledSipPhones'>,
  { webRtcSipPhones: all }: Pick<AvailableCallDeviceSettings, 'webRtcSipPhones'>,
  { phoneShell = false, onlyAppDevices = false } = {},
): readonly Data<SipPhone>[] {
  const mobile = phoneShell ? all.filter(({ mobileAppDevice }) => mobileAppDevice) : [];
  const desktop = all.filter(({ appDevice }) => appDevice);
  return [enabled, mobile, desktop].find((phones) => phones.length) ?? (onlyAppDevices ? [] : all);
}
