/*
 * Works out which devices a user can call with and which audio devices have disappeared. Both
 * functions are pure: they keep no state and take what was known earlier as an argument, so the
 * caller has to store results and pass them in again.
 */
import { BridgeDevice, type Data, SipClient, SipPhone } from '#api/contract/messages';
import type { VoipSettingsInfoResponse } from '#api/messages/telephony-settings';
import { getSinkId, type MediaDevice } from '#features/webrtc/contract/media';
import type { WebRtcSettingsInfo } from '#features/webrtc/contract/webrtc';
import type {
  AudioDevices,
  AvailableCallDeviceSettings,
  CallDeviceType,
} from '../contract/call-control-settings';

/** From what the user can call: this client, the devices that the server knows, and any number. */
export function availableDevices(
  webRtc: WebRtcSettingsInfo,
  own: Partial<Pick<VoipSettingsInfoResponse, 'devices' | 'routeSettings'>> = {},
  mayUseWebRtc = true,
): AvailableCallDeviceSettings {
  const { devices = [], routeSettings = [] } = own;
  const { availableDevices: webRtcSipPhones, availableMediaStreamTypes: webRtcTypes } = webRtc;
  // The server lists the phones of apps among the others. They must not be offered as desk phones,
  // since this client is already represented by 'WebRTC'.
  const isThisClient = ({ id, appDevice, mobileAppDevice }: Data<SipPhone>) =>
    appDevice || mobileAppDevice || webRtcSipPhones.some((phone) => phone.id === id);

  const sipPhones = devices.filter((one) => one instanceof SipPhone).filter((one) => !isThisClient(one));
  const bridgeDevices = devices.filter((one) => one instanceof BridgeDevice);
  const sipClients = devices.filter((one) => one instanceof SipClient);
  // A SIP phone that was filtered out above gives no type, so a user who has only app phones is
  // not offered 'Phone'.
  const types = devices.flatMap((device): CallDeviceType[] => {
    if (device instanceof BridgeDevice) return ['Mobile'];
    if (device instanceof SipClient) return ['SipClient'];
    return sipPhones.includes(device as SipPhone) ? ['Phone'] : [];
  });
  // The Set drops repeated types and keeps the order: an app phone, a desk phone and a bridge
  // device give WebRTC, Phone, Mobile, External. Without the right to WebRTC only the type is left
  // out; webRtcSipPhones is still filled.
  return {
    deviceTypes: [
      ...new Set([
        ...(mayUseWebRtc && webRtcTypes.includes('Audio') ? ['WebRTC' as const] : []),
        ...types,
        'External' as const,
      ]),
    ],
    sipPhones,
    bridgeDevices,
    sipClients,
    webRtcSipPhones,
    webRtcTypes,
    activeRoutes: routeSettings.flatMap(({ route }) => route ?? []),
    externalNumber: true,
    userMediaDevices: webRtc.userMediaDevices,
  };
}

/** The devices that have gone since, as far as somebody will look for them. */
export function unpluggedDevices(
  now: AudioDevices,
  before: readonly (AudioDevices | undefined)[],
  isUsed: (deviceId: string) => boolean,
): AudioDevices {
  const missing = (direction: keyof AudioDevices): readonly MediaDevice[] => {
    const present = now[direction];
    // Nothing at all is found while the browser is still looking.
    if (!present.length) return [];
    // A device counts as present if getSinkId gives the same result for both, whereas isUsed is
    // asked with the plain deviceId. Passing the earlier result in as part of before keeps a
    // device listed over several rounds.
    return before
      .flatMap((devices) => devices?.[direction] ?? [])
      .filter(
        (device) => isUsed(device.deviceId) && !present.some((one) => getSinkId(one) === getSinkId(device)),
      );
  };
  return { audioInputs: missing('audioInputs'), audioOutputs: missing('audioOutputs') };
}
