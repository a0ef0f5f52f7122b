import type { Clock } from '#foundation/clock';
import { getLogger } from '#foundation/contract/logging';
import type { MediaDeviceService, UserMediaService } from '../contract/media';
import { CallMediaServiceImpl, type PlaybackSurroundings } from '../playback/call-media-service';
import { MediaAccessCheck, type SystemMediaAccess } from './access';
import { MediaDeviceServiceImpl } from './media-devices';
import { textKeyOf } from './media-errors';
import { UserMediaServiceImpl } from './user-media-service';

const log = getLogger('UserMedia');

export interface MediaSurroundings extends PlaybackSurroundings {
  readonly clock: Clock;
  /** Only where the system decides, beside the browser, who may use a device. */
  readonly systemAccess?: SystemMediaAccess;
  /** Where no browser asks which screen is to be shared. */
  readonly chooseDesktopMedia?: () => Promise<void>;
  /** Where it is not the page that opens microphone and camera. */
  readonly createUserMedia?: (devices: MediaDeviceService) => UserMediaService;
}

/** Everything that opens and plays media, for the one window where calls run. */
export function createMedia(surroundings: MediaSurroundings) {
  const { clock, systemAccess, chooseDesktopMedia, callDeviceSettings, publishError } = surroundings;
  const mediaDevices = new MediaDeviceServiceImpl();
  const callMedia = new CallMediaServiceImpl(surroundings);
  const tell = (error: unknown) => {
    log.reason('A device cannot be used', error, { logErrorAsWarn: true })();
    publishError(textKeyOf(error), []);
  };
  const userMedia: UserMediaService =
    surroundings.createUserMedia?.(mediaDevices) ??
    new UserMediaServiceImpl({
      devices: mediaDevices,
      renderer: callMedia,
      access: new MediaAccessCheck(clock, systemAccess),
      clock,
      chooseDesktopMedia,
      onMicrophoneLost: tell,
    });
  callDeviceSettings.on(({ audioInputDevice, audioProcessing, videoInputDevice, videoFilter }) => {
    userMedia.setAudioInput(audioInputDevice, audioProcessing).catch(tell);
    userMedia.setVideoInput(videoInputDevice).catch(tell);
    userMedia.setVideoInputFilter(videoFilter).catch(tell);
  });
  return { mediaDevices, userMedia, callMedia };
}
