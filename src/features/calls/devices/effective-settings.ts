import type { VoipSettingsInfoResponse } from '#api/messages/telephony-settings';
import { quietLines } from '#features/settings/shared/quiet-lines';
import { fullProcessing, getSinkId, type MediaDevice } from '#features/webrtc/contract/media';
import type {
  AvailableCallDeviceSettings,
  CallDeviceSettings,
  PersistedCallControlSettings,
} from '../contract/call-control-settings';

/** Puts the devices in place of their ids, and what is usual in place of what was never chosen. */
export function effectiveSettings(
  choice: PersistedCallControlSettings,
  available: AvailableCallDeviceSettings,
  own: Partial<VoipSettingsInfoResponse> = {},
): CallDeviceSettings {
  const { activeRouteId, dnd, message } = own;
  const { userMediaDevices: media, webRtcSipPhones, activeRoutes } = available;
  const registered = choice.webRtcRegisteredSipPhoneIds ?? [];
  return {
    type: choice.type,
    sipPhone: byId(available.sipPhones, choice.sipPhoneId),
    bridgeDevice: byId(available.bridgeDevices, choice.bridgeDeviceId),
    sipClient: byId(available.sipClients, choice.sipClientId),
    externalNumber: choice.externalNumber,
    activeRoute: byId(activeRoutes, activeRouteId),
    activeRouteId,

    webRtcSelectedPhone: byId(webRtcSipPhones, choice.webRtcSelectedSipPhoneId),
    webRtcEnabledSipPhones: webRtcSipPhones.filter(({ id }) => registered.includes(id)),
    autoAnswerAllowed: choice.autoAnswerAllowed ?? false,

    audioInputDevice: mediaDevice(media?.audioInputs, choice.audioInputDeviceId),
    audioProcessing: choice.audioProcessing ?? fullProcessing,
    audioOutputDevice: mediaDevice(media?.audioOutputs, choice.audioOutputDeviceId),
    audioOutputVolumePercent: choice.audioOutputVolumePercent ?? 100,
    videoInputDevice: mediaDevice(media?.videoInputs, choice.videoInputDeviceId),
    videoFilter: choice.videoFilter,
    headsetButtonsDisabled: choice.headsetButtonsDisabled ?? false,

    dnd: quietLines(own) === 'All',
    dndMessage: dnd ? message : choice.dndMessage,
    onlineMessage: dnd ? choice.onlineMessage : message,

    // A talk has its card, and leaves the screen to what the user works on.
    openActiveCallsForCalls: choice.openActiveCallsForCalls ?? 'VideoScreen',
    openActiveCallsForCallsOnSmall: choice.openActiveCallsForCallsOnSmall ?? 'VideoScreen',
    // A ringing call has its card; nobody wants to be taken away from what he is writing.
    openActiveCallsRinging: choice.openActiveCallsRinging ?? false,
    openActiveCallsRingingOnSmall: choice.openActiveCallsRingingOnSmall ?? false,
  };
}

const byId = <T extends { readonly id: number }>(devices: readonly T[], wanted: number | undefined) =>
  devices.find(({ id }) => id === wanted);

/** An unplugged device is replaced by the system's default one, and taken again when it is back. */
function mediaDevice(devices: readonly MediaDevice[] = [], deviceId = ''): MediaDevice | undefined {
  return (
    devices.find((device) => getSinkId(device) === deviceId) ??
    devices.find(({ defaultDevice }) => defaultDevice)
  );
}
