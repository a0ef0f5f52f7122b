import { audioContext, wakeAudio } from '#features/webrtc/media/audio-context';
import type { Clock } from '#foundation/clock';
import type { NotificationService } from '#ui/frame/contract/notifications';
import { UserInteractionDetector } from '#ui/frame/contract/user-interaction';

/** Sound that is allowed needs a moment to begin. */
const startMsecs = 1000;

/**
 * Browsers keep a page silent until somebody has clicked in it. Without a word about that, the first call after a
 * reload would ring unheard.
 */
export function warnOfSilence(
  notifications: Pick<NotificationService, 'publishNotification' | 'remove'>,
  clock: Clock,
  audio: Pick<AudioContext, 'state' | 'resume'> = audioContext(),
  endAudio = wakeAudio(),
): void {
  clock.after(startMsecs, () => {
    if (audio.state !== 'suspended') return endAudio();
    const warning = notifications.publishNotification({
      type: 'UserInteraction',
      iconCssClass: 'icon-speaker-off tone-warning',
      lines: [{ key: 'warn.cantPlayAudio' }, { key: 'warn.userInteraction' }],
    });
    let isSilent = true;
    // On a busy machine, sound that is allowed begins later.
    void audio.resume().then(() => {
      isSilent = false;
      notifications.remove(warning);
      endAudio();
    });
    UserInteractionDetector.onInteractionTookPlace().once(() => {
      if (isSilent) void audio.resume();
    });
  });
}
