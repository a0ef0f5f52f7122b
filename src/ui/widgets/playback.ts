import {
  afterNextRender,
  Component,
  DestroyRef,
  Directive,
  ElementRef,
  InjectionToken,
  inject,
  input,
  signal,
} from '@angular/core';
import { systemClock } from '#foundation/clock';
import { getLogger } from '#foundation/contract/logging';
import { TooltipDirective } from './tooltip';
import { TranslatePipe } from './translate';

const log = getLogger('Playback');

const failureMsecs = 3000;
/** The id of the speaker that voices are heard from; empty for the system's. */
export const voiceOutput = new InjectionToken<() => string>('voiceOutput', {
  providedIn: 'root',
  factory: () => () => '',
});

/** A long list of which only the rows near the view are on the page, each with its `data-key`. */
export abstract class RowsInView {
  /** Whether the list has such a row that is not on the page. */
  abstract isAway(key: string): boolean;
}

/** Two sounds at once would drown each other. */
let heard: HTMLAudioElement | undefined;
/** Goes on while its player has left the page, as rows of long lists do, until it is stopped or the list goes. */
let playerless: HTMLAudioElement | undefined;
/** From 0 to 1, for all players of the window. */
const volume = signal(1);

/** For whoever begins to talk. */
export const pauseSound = (): void => heard?.pause();

/** What every player does with its sound; nothing is loaded before somebody wants to hear it. */
@Directive({ selector: 'audio[playback]', exportAs: 'playback', host: { preload: 'none' } })
export class PlaybackDirective {
  private sound = inject<ElementRef<HTMLAudioElement>>(ElementRef).nativeElement;
  readonly playing = signal(false);
  /** In seconds. */
  readonly position = signal(0);
  /** Of the file itself, as soon as it loads; 0 when nobody knows it. */
  readonly duration = signal(0);

  readonly speed = signal(1);
  readonly volume = volume.asReadonly();
  /** True for a moment. */
  readonly failed = signal(false);
  private forgetFailure = () => {};

  private readonly output = inject(voiceOutput);

  private readonly rows = inject(RowsInView, { optional: true });
  /** Of the row that the player stands in, and what is around its list. */
  private row?: { readonly key: string; readonly surroundings: Element };
  private readonly listening = new AbortController();

  constructor() {
    // By then it is known what it plays.
    afterNextRender(() => {
      this.takeOver();
      this.follow();
    });
    inject(DestroyRef).onDestroy(() => {
      this.forgetFailure();
      this.listening.abort();
      if (this.playing()) this.leave();
    });
  }

  private follow(): void {
    const { sound } = this;
    const on = (type: string, run: () => void) =>
      sound.addEventListener(type, run, { signal: this.listening.signal });
    on('play', () => this.begin());
    on('pause', () => this.playing.set(false));
    on('ended', () => this.rewind());
    on('error', () => this.fail(sound.error));
    on('durationchange', () => this.readDuration());
    on('timeupdate', () => this.position.set(sound.currentTime));
    on('ratechange', () => this.speed.set(sound.playbackRate));
  }

  /**
   * An element that is taken from the page falls silent, unless it comes to another place at once. That is right for what
   * was deleted, but not for what was only scrolled away.
   */
  private leave(): void {
    const { sound, row, rows } = this;
    if (!row || !rows?.isAway(row.key)) return;
    playerless = sound;
    row.surroundings.append(sound);
    const isPlayerless = () => playerless === sound;
    sound.addEventListener('timeupdate', () => {
      if (isPlayerless() && !rows.isAway(row.key)) sound.pause();
    });
    sound.addEventListener('pause', () => {
      if (!isPlayerless()) return;
      playerless = undefined;
      sound.remove();
    });
  }

  private takeOver(): void {
    if (!playerless || playerless.src !== this.sound.src) return;
    const sound = playerless;
    playerless = undefined;
    this.sound.replaceWith(sound);
    this.sound = sound;
    this.readDuration();
    this.position.set(sound.currentTime);
    this.speed.set(sound.playbackRate);
    this.begin();
  }

  private readDuration(): void {
    const { duration } = this.sound;
    this.duration.set(Number.isFinite(duration) ? duration : 0);
  }

  async toggle(): Promise<void> {
    if (this.playing()) {
      this.sound.pause();
      return;
    }
    try {
      await this.sound.setSinkId?.(this.output());
    } catch (error) {
      log.reason('The message comes from another speaker', error, { logErrorAsWarn: true })();
    }
    this.sound.volume = volume();
    // What could not be loaded once may be there again.
    if (this.sound.error) this.sound.load();
    try {
      await this.sound.play();
    } catch (error) {
      // Whoever stops it before it has begun knows that.
      if ((error as Error).name !== 'AbortError' && !this.sound.error) this.fail(error);
    }
  }

  /** To where a slider was moved. */
  seek({ target }: Event): void {
    const seconds = (target as HTMLInputElement).valueAsNumber;
    this.position.set(seconds);
    this.sound.currentTime = seconds;
  }

  setSpeed(speed: number): void {
    // The one is for now, the other for when it has to be loaded again.
    this.sound.playbackRate = this.sound.defaultPlaybackRate = speed;
  }

  setVolume(level: number): void {
    volume.set(level);
    if (heard) heard.volume = level;
  }

  private begin(): void {
    if (heard !== this.sound) heard?.pause();
    heard = this.sound;
    const key = this.sound.closest<HTMLElement>('[data-key]')?.dataset.key;
    const surroundings = this.sound.closest('[role=list]')?.parentElement;
    this.row = key && surroundings ? { key, surroundings } : undefined;
    this.playing.set(true);
  }

  private fail(error: unknown): void {
    log.reason('A sound cannot be played', error, { logErrorAsWarn: true })();
    this.rewind();
    this.failed.set(true);
    this.forgetFailure();
    this.forgetFailure = systemClock.after(failureMsecs, () => this.failed.set(false));
  }

  private rewind(): void {
    this.playing.set(false);
    this.position.set(0);
  }
}

/** A film that could not be loaded once may be there again for whoever comes back to it. */
@Directive({ selector: 'video[controls]' })
export class FilmDirective {
  constructor() {
    const film = inject<ElementRef<HTMLVideoElement>>(ElementRef).nativeElement;
    const retry = () => film.error && film.load();
    // After an error, browsers give it no events of the pointer.
    afterNextRender(() => film.parentElement?.addEventListener('pointerenter', retry));
  }
}

@Component({
  selector: 'play-button',
  imports: [TooltipDirective, TranslatePipe],
  template: `
    <button
      type="button"
      class="btn btn-icon btn-solid btn-round btn-s"
      [text-tooltip]="(playing() ? 'timeline.player.pause' : 'timeline.player.play') | translate"
    >
      <i class="icon" [class]="playing() ? 'icon-hold' : 'icon-resume'" aria-hidden="true"></i>
    </button>
  `,
  styles: ':host { display: contents; }',
})
export class PlayButtonComponent {
  readonly playing = input.required<boolean>();
}
