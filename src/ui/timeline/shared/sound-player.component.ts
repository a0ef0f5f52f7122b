import { Component, computed, type ElementRef, input, output, signal, viewChild } from '@angular/core';
import { TooltipDirective } from '../../widgets/tooltip';
import { TranslatePipe } from '../../widgets/translate';
import { clockTime } from './short-duration';

/** Plays a voice message or a recording; nothing is loaded before somebody wants to hear it. */
@Component({
  selector: 'sound-player',
  imports: [TooltipDirective, TranslatePipe],
  host: { class: 'player' },
  template: `
    <button
      type="button"
      class="btn btn-icon btn-solid btn-round btn-s"
      [text-tooltip]="(playing() ? 'timeline.player.pause' : 'timeline.player.play') | translate"
      (click)="toggle()"
    >
      <i class="icon" [class]="playing() ? 'icon-hold' : 'icon-resume'" aria-hidden="true"></i>
    </button>
    <input
      type="range"
      class="grow"
      min="0"
      step="0.1"
      [max]="length() / 1000"
      [value]="position()"
      [attr.aria-label]="'timeline.player.position' | translate"
      [attr.aria-valuetext]="time()"
      [style.--value.%]="share()"
      (input)="seek($event)"
    />
    <span class="num caption muted">{{ time() }}</span>
    <audio
      #sound
      preload="none"
      [src]="url()"
      (play)="playing.set(true)"
      (pause)="playing.set(false)"
      (ended)="rewind()"
      (timeupdate)="position.set(sound.currentTime)"
    ></audio>
  `,
  styles: `
    :host { padding-inline-end: var(--space-3); }
    input {
      appearance: none;
      min-width: 3rem;
      height: 1.25rem;
      margin: 0;
      background: linear-gradient(to right, var(--accent) var(--value), var(--border-strong) var(--value))
        center / 100% 3px no-repeat;
      border-radius: var(--radius-s);
    }
    input::-webkit-slider-thumb {
      appearance: none;
      width: 0.75rem;
      height: 0.75rem;
      border-radius: 50%;
      background: var(--accent);
    }
  `,
})
export class SoundPlayerComponent {
  readonly url = input.required<string>();
  readonly durationMsecs = input.required<number>();
  /** Somebody has begun to listen. */
  readonly started = output();

  protected readonly playing = signal(false);
  /** In seconds. */
  protected readonly position = signal(0);
  private readonly sound = viewChild.required<ElementRef<HTMLAudioElement>>('sound');

  protected readonly length = computed(() => Math.max(1, this.durationMsecs()));
  protected readonly share = computed(() => Math.min(100, (this.position() * 100_000) / this.length()));
  protected readonly time = computed(
    () => `${clockTime(this.position() * 1000)} / ${clockTime(this.length())}`,
  );

  protected toggle(): void {
    const sound = this.sound().nativeElement;
    if (this.playing()) sound.pause();
    else {
      this.started.emit();
      void sound.play();
    }
  }

  protected seek({ target }: Event): void {
    const seconds = (target as HTMLInputElement).valueAsNumber;
    this.position.set(seconds);
    this.sound().nativeElement.currentTime = seconds;
  }

  protected rewind(): void {
    this.playing.set(false);
    this.position.set(0);
  }
}
