import type { AudioNotificationSettings } from '#features/calls/contract/sound-settings';
import type { Clock } from '#foundation/clock';
import type { IDataEvent } from '#foundation/contract/events';
import { type PlayTone, playOnce } from './play-tone';

interface Surroundings {
  readonly settings: IDataEvent<AudioNotificationSettings>;
  readonly clock: Clock;
  isInCall(): boolean;
  /** Another tab plays it. */
  isHeardElsewhere(): boolean;
}

/** Lets each new notification be heard. */
export class MessageSound {
  private told: readonly string[] = [];
  private lastPlayed = 0;

  constructor(
    private readonly around: Surroundings,
    private readonly play: PlayTone = playOnce(),
  ) {}

  follow(notifications: readonly { readonly id: string }[]): void {
    const ids = notifications.map(({ id }) => id);
    const isNew = ids.some((id) => !this.told.includes(id));
    this.told = ids;
    const { settings, clock, isHeardElsewhere, isInCall } = this.around;
    const { value: sounds } = settings;
    if (!isNew || isHeardElsewhere() || !sounds?.chatMessageNotificationSoundEnabled) return;
    if (isInCall() && !sounds.chatMessageNotificationInCallEnabled) return;
    if (clock.now() - this.lastPlayed < sounds.chatMessageNotificationSpamMs) return;
    this.lastPlayed = clock.now();
    const { chatMessageNotificationFile: file, chatMessageNotificationVolumePercent: volumePercent } = sounds;
    this.play({ file, volumePercent }, sounds.audioNotificationOutputDeviceId ?? '');
  }
}
