import { streamsOfPhone } from '#features/phone-shell/contract/streams';
import { getLogger } from '#foundation/contract/logging';
import { globalConfigurationFlag } from '#foundation/platform/flags';
import type { ScreenOptions } from '../contract/media';
import { audioContext, wakeAudio } from './audio-context';
import { Capture } from './capture';
import { platformDevices } from './media-devices';
import { captureError } from './media-errors';

const log = getLogger('UserMedia');

/** The settings tell whether the sound of the screen was asked for; not every screen has one. */
export type Screen = Capture<{ readonly audio: boolean }>;

/** Keeps the running one unless the user wants another, and also when he then chooses none. */
export async function openDesktopStream(
  running: Screen | undefined,
  options: ScreenOptions,
  chooseDesktopMedia?: () => Promise<void>,
): Promise<Screen> {
  const { forceScreenReselection = false, shareScreenAudio = true } = options;
  const settings = { audio: shareScreenAudio && globalConfigurationFlag('shareScreenWithAudio', false) };
  const kept = running?.live ? running : undefined;
  if (kept?.fits(settings) && !forceScreenReselection) return kept;
  try {
    await chooseDesktopMedia?.();
    return new Capture(settings, await getScreenUserMedia(settings.audio));
  } catch (error) {
    log.reason('No screen to share', error, { logErrorAsWarn: true })();
    if (kept) return kept;
    throw captureError('accessDesktopCapturer', error);
  }
}

/** Browsers ask which one. */
async function getScreenUserMedia(audio: boolean): Promise<MediaStream> {
  const platform = platformDevices();
  if (streamsOfPhone && platform) {
    return platform.getUserMedia({ video: false, screen: true } as MediaStreamConstraints);
  }
  if (!platform?.getDisplayMedia) {
    throw 'Your browser cannot share a screen; the page may have to be loaded over https';
  }
  return platform.getDisplayMedia({ video: { cursor: 'always' } as MediaTrackConstraints, audio });
}

/** One track for the call; the microphone's own stays as it is. */
export function mixAudioTracks(microphone: MediaStream, screen: MediaStream): Capture {
  const context = audioContext();
  const endAudio = wakeAudio();
  const output = context.createMediaStreamDestination();
  const own = new MediaStream(microphone.getAudioTracks().map((track) => track.clone()));
  const sources = [own, new MediaStream(screen.getAudioTracks())].map((stream) => {
    const source = context.createMediaStreamSource(stream);
    source.connect(output);
    return source;
  });
  return new Capture(undefined, output.stream, () => {
    for (const source of sources) source.disconnect();
    for (const track of own.getTracks()) track.stop();
    endAudio();
  });
}
