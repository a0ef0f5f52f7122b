import type { Data, SipPhone } from '../../../api/contract/messages';
import type { MediaStreamType, UserMediaDevices } from '../contract/media';
import type { WebRtcSettingsInfo } from '../contract/webrtc';

/** What the server has said; nothing as long as it hasn't answered. */
export interface ServerSupport {
  readonly server?: boolean;
  readonly phones?: boolean;
  readonly devices?: readonly Data<SipPhone>[];
  readonly video?: boolean;
  readonly videoAndScreen?: boolean;
}

/** As much as server, browser and surroundings allow together. */
export function settingsInfo(
  server: ServerSupport,
  client: UserMediaDevices | undefined,
  registeredIds: readonly number[],
  phoneAllowed: boolean,
): WebRtcSettingsInfo {
  const usable = server.server && client?.audioSupport && phoneAllowed;
  const availableDevices = (usable && server.devices) || [];
  return {
    availableMediaStreamTypes: usable ? mediaStreamTypes(server, client) : [],
    registeredDeviceIds: availableDevices.flatMap(
      ({ id }) => registeredIds.find((known) => known === id) ?? [],
    ),
    availableDevices,
    userMediaDevices: client,
    serverSupport: server.server,
    sipPhonesAvailable: server.phones,
  };
}

function mediaStreamTypes(server: ServerSupport, client: UserMediaDevices): MediaStreamType[] {
  const types: MediaStreamType[] = ['Audio'];
  if (client.videoSupport && server.video) types.push('Video');
  if (client.screenSupport && server.video) types.push('Screen');
  if (types.length === 3 && server.videoAndScreen) types.push('ScreenVideo');
  return types;
}
