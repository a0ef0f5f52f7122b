import type { Data, SipPhone } from '#api/contract/messages';
import type { MediaStreamType, UserMediaDevices } from '../contract/media';
import type { WebRtcSettingsInfo } from '../contract/webrtc';

/** What the server has said; nothing as long as it hasn't answered. */
export interface ServerSupport {
  readonly webrtcServerSupport?: boolean;
  readonly webrtcSipPhonesAvailable?: boolean;
  readonly availableDevices?: readonly Data<SipPhone>[];
  readonly supportsVideo?: boolean;
  readonly supportsVideoAndScreen?: boolean;
}

/** As much as server, browser and surroundings allow together. */
export function settingsInfo(
  server: ServerSupport,
  client: UserMediaDevices | undefined,
  registeredIds: readonly number[],
  phoneAllowed: boolean,
): WebRtcSettingsInfo {
  const usable = server.webrtcServerSupport && client?.audioSupport && phoneAllowed;
  const availableDevices = (usable && server.availableDevices) || [];
  return {
    availableMediaStreamTypes: usable ? mediaStreamTypes(server, client) : [],
    registeredDeviceIds: availableDevices.flatMap(
      ({ id }) => registeredIds.find((known) => known === id) ?? [],
    ),
    availableDevices,
    userMediaDevices: client,
    serverSupport: server.webrtcServerSupport,
    sipPhonesAvailable: server.webrtcSipPhonesAvailable,
  };
}

function mediaStreamTypes(server: ServerSupport, client: UserMediaDevices): MediaStreamType[] {
  const types: MediaStreamType[] = ['Audio'];
  if (client.videoSupport && server.supportsVideo) types.push('Video');
  if (client.screenSupport && server.supportsVideo) types.push('Screen');
  if (types.length === 3 && server.supportsVideoAndScreen) types.push('ScreenVideo');
  return types;
}
