import { ApiClientServiceImpl } from '#api/client/api-client-service';
import { WebRtcClientService } from '#api/clients/functions';
import { ApiConnectionFactoryImpl } from '#api/transport/connection-factory';
import { defaultConnectionSettings } from '#api/transport/settings';
import type { CallDeviceSettings } from '#features/calls/contract/call-control-settings';
import { defaultSounds } from '#features/calls/contract/sound-settings';
import { systemClock } from '#foundation/clock';
import { DataEventDispatcher } from '#foundation/contract/events';
import type { MediaStreamType } from '../contract/media';
import { createMedia } from '../media/create-media';
import { WebRtcCallControllerServiceImpl } from '../signalling/controller';

/** A client that is a phone and nothing else: for pages without any view. */
export async function openBarePhone(user: string, password: string) {
  await fetch('/v2/api/auth', { method: 'POST', body: new URLSearchParams({ user, password }) });
  const settings = { ...defaultConnectionSettings, baseUrl: location.origin };
  const api = new ApiClientServiceImpl(new ApiConnectionFactoryImpl(undefined, false), settings);
  api.connect();
  const publishError = () => {};
  const media = createMedia({
    clock: systemClock,
    callDeviceSettings: new DataEventDispatcher<CallDeviceSettings>(),
    audioNotificationSettings: new DataEventDispatcher(defaultSounds),
    publishError,
  });
  const phone = new WebRtcCallControllerServiceImpl({
    client: new WebRtcClientService(api),
    clock: systemClock,
    userMediaDevices: media.mediaDevices.devices,
    publishError,
    ...media,
  });
  phone.checkServerSettings();
  const { availableDevices } = await phone.webRtcSettings.awaitChecked((info) => !!info.serverSupport);
  const device = availableDevices[0]!;
  await phone.registerIncomingCalls({ deviceIds: [device.id!] });
  await phone.registeredDeviceIds.awaitChecked((ids) => ids.length > 0);

  /** Deals with every call that rings, once. */
  const onRinging = (act: (webrtcCallId: number, type: MediaStreamType) => void) => {
    const known = new Set<number>();
    phone.calls.on((calls) => {
      for (const { webrtcCallId: id } of calls) {
        if (known.has(id) || !phone.canAnswer(id, 'Audio')) continue;
        known.add(id);
        act(id, phone.canAnswer(id, 'Video') ? 'Video' : 'Audio');
      }
    });
  };
  return { phone, media, device, onRinging };
}
