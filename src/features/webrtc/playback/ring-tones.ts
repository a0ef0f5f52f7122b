import { Observable, type Subscription } from 'rxjs';
import { AudioNotificationService, type RingToneInfo } from '#features/calls/contract/ring-tones';
import { type AudioNotificationSettings, defaultSounds } from '#features/calls/contract/sound-settings';
import { EqualityHelper } from '#foundation/contract/equality';
import type { IDataEvent, Remover } from '#foundation/contract/events';
import { RingToneService, type ToneWishes } from '../contract/ring-tones';
import { chooseTone, type Tone } from './choose-tone';
import { type PlayTone, playInLoop } from './play-tone';

export class RingToneServiceImpl extends RingToneService {
  /** In the order in which they came. */
  private wishes: readonly ToneWishes[] = [];
  private readonly stopSettings: Remover;
  private playing?: Tone;

  constructor(
    private readonly settings: IDataEvent<AudioNotificationSettings>,
    private readonly play: PlayTone = playInLoop(),
  ) {
    super();
    this.stopSettings = settings.on(() => this.update());
  }

  wish(wishes: ToneWishes): Observable<void> {
    return new Observable(() => {
      // Two windows may wish the same, and each takes back only its own.
      const own = { ...wishes };
      this.wishes = [...this.wishes, own];
      this.update();
      return () => {
        this.wishes = this.wishes.filter((other) => other !== own);
        this.update();
      };
    });
  }

  /** In any window. */
  get callOpen(): boolean {
    return this.wishes.some(({ callOpen }) => callOpen);
  }

  destroy(): void {
    this.stopSettings();
    this.wishes = [];
    this.update();
  }

  private update(): void {
    const { value: settings = defaultSounds } = this.settings;
    const tone = chooseTone(this.wishes, settings);
    if (EqualityHelper.equals(tone, this.playing)) return;
    this.playing = tone;
    this.play(tone, settings.audioNotificationOutputDeviceId ?? '');
  }
}

const nothing: ToneWishes = { webRtc: [], phone: [], callOpen: false };

/** What one window asks for, sent only when it changes. */
export class AudioNotificationServiceImpl extends AudioNotificationService {
  private wishes = nothing;
  private subscription?: Subscription;

  constructor(private readonly tones: RingToneService) {
    super();
  }

  playRingTonePhone(phone: readonly RingToneInfo[]): void {
    this.wish({ phone });
  }

  stopRingTonePhone(): void {
    this.wish({ phone: [] });
  }

  playRingToneWebRtc(webRtc: readonly RingToneInfo[]): void {
    this.wish({ webRtc });
  }

  stopRingToneWebRtc(): void {
    this.wish({ webRtc: [] });
  }

  setCallOpen(callOpen: boolean): void {
    this.wish({ callOpen });
  }

  destroy(): void {
    this.wish(nothing);
  }

  private wish(change: Partial<ToneWishes>): void {
    const wishes = { ...this.wishes, ...change };
    if (EqualityHelper.equals(wishes, this.wishes)) return;
    this.wishes = wishes;
    const before = this.subscription;
    const wantsNothing = EqualityHelper.equals(wishes, nothing);
    this.subscription = wantsNothing ? undefined : this.tones.wish(wishes).subscribe();
    // Only now, or the tone would begin anew.
    before?.unsubscribe();
  }
}
