import { defaultSounds } from '#features/calls/contract/sound-settings';
import { getLogger } from '#foundation/contract/logging';
import type { Tone } from './choose-tone';

/** Plays a tone until it gets another one or none. */
export type PlayTone = (tone: Tone | undefined, deviceId: string) => void;

const log = getLogger('AudioNotificationService');
const clickedOnce = { once: true, capture: true };

const createPlayer = (loop: boolean, usualFile: string) => (): PlayTone => {
  const element = new Audio();
  element.loop = loop;
  let wanted: Tone | undefined;
  return async (tone, deviceId) => {
    wanted = tone;
    element.pause();
    if (!tone) return;
    try {
      if ((element.sinkId ?? '') !== deviceId) await element.setSinkId(deviceId);
    } catch (error) {
      log.reason('The tone comes from another speaker', error, { logErrorAsWarn: true })();
    }
    // Somebody may have answered meanwhile.
    if (wanted !== tone) return;
    element.src = tone.file;
    element.volume = Math.max(0, Math.min(100, tone.volumePercent)) / 100;
    const play = () =>
      element.play().catch((error) => {
        log.d('The tone is not heard', error)();
        if (wanted !== tone) return;
        // The page is silent until somebody has clicked in it, and the call may still ring then.
        if (loop && error?.name === 'NotAllowedError') addEventListener('click', again, clickedOnce);
        if (error?.name !== 'NotSupportedError') return;
        // The user has deleted the file since, and a call must not ring in silence.
        element.src = usualFile;
        element.play().catch((reason) => log.reason('Not even the usual tone is heard', reason)());
      });
    const again = () => wanted === tone && void play();
    void play();
  };
};

export const playInLoop = createPlayer(true, defaultSounds.ringToneFile);
export const playOnce = createPlayer(false, defaultSounds.chatMessageNotificationFile);
