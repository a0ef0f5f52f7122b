import type { Clock } from '../../../foundation/clock';
import { getLogger } from '../../../foundation/contract/logging';
import { CallMediaServiceImpl, type PlaybackSurroundings } from '../playback/call-media-service';
import { MediaAccessCheck, type SystemMediaAccess } from './access';
import { MediaDeviceServiceImpl } from './media-devices';
import { fullProcessing, UserMediaServiceImpl } from './user-media-service';

const log = getLogger('UserMedia');

export interface MediaSurroundings extends PlaybackSurroundings {
  readonly clock: Clock;
  /** Only where the system decides, beside the browser, who may use a device. */
  readonly systemAccess?: SystemMediaAccess;
}

/** Everything that opens and plays media, for the one window where calls run. */
export function createMedia(surroundings: MediaSurroundings) {
  const { clock, systemAccess, callDeviceSettings } = surroundings;
  const mediaDevices = new MediaDeviceServiceImpl();
  const callMedia = new CallMediaServiceImpl(surroundings);
  const userMedia = new UserMediaServiceImpl({
    devices: mediaDevices,
    renderer: callMedia,
    access: new MediaAccessCheck(clock, systemAccess),
    clock,
  });
  callDeviceSettings.on(({ audioInputDevice, videoInputDevice }) => {
    log.reason('Taking the chosen microphone', userMedia.setAudioInput(audioInputDevice, fullProcessing))();
    log.reason('Taking the chosen camera', userMedia.setVideoInput(videoInputDevice))();
  });
  return { mediaDevices, userMedia, callMedia };
}
