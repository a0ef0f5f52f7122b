import type { AudioNotificationSettings } from '#features/calls/contract/sound-settings';
import type { Clock } from '#foundation/clock';
import type { IDataEvent } from '#foundation/contract/events';
import { type PlayTone, playOnce } from './play-tone';

interface Surroundings {
  readonly settings: IDataEvent<AudioNotificationSettings>;
  readonly clock: Clock;
  isInCall(): boolean;
}

/** Lets chat messages be heard that nobody has read yet. */
export class MessageSound {
  private count = Number.POSITIVE_INFINITY;
  private lastPlayed = 0;

  constructor(
    private readonly around: Surroundings,
    private readonly play: PlayTone = playOnce(),
  ) {}

  /** What was unread before the first report is no news. */
  updateUnreadMessagesCount(count: number): void {
    const isNew = count > this.count;
    this.count = count;
    const { settings, clock, isInCall } = this.around;
    const { value: sounds } = settings;
    if (!isNew || !sounds?.chatMessageNotificationSoundEnabled) return;
    if (isInCall() && !sounds.chatMessageNotificationInCallEnabled) return;
    if (clock.now() - this.lastPlayed < sounds.chatMessageNotificationSpamMs) return;
    this.lastPlayed = clock.now();
    const { chatMessageNotificationFile: file, chatMessageNotificationVolumePercent: volumePercent } = sounds;
    this.play({ file, volumePercent }, sounds.audioNotificationOutputDeviceId ?? '');
  }
}
