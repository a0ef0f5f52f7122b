import { Component, computed, input, output, viewChild } from '@angular/core';
import { TranslatePipe } from '../../widgets/translate';
import { PlayButtonComponent, PlaybackDirective } from './playback';
import { clockTime } from './short-duration';

/** Plays a voice message or a recording. */
@Component({
  selector: 'sound-player',
  imports: [PlayButtonComponent, PlaybackDirective, TranslatePipe],
  host: { class: 'player' },
  template: `
    <play-button [playing]="sound.playing()" (click)="toggle()" />
    <input
      type="range"
      class="grow"
      min="0"
      step="0.1"
      [max]="length() / 1000"
      [value]="sound.position()"
      [attr.aria-label]="'timeline.player.position' | translate"
      [attr.aria-valuetext]="time()"
      [style.--value.%]="share()"
      (input)="sound.seek($event)"
    />
    <span class="num caption muted">{{ time() }}</span>
    <audio #sound="playback" playback [src]="url()"></audio>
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

  private readonly sound = viewChild.required(PlaybackDirective);

  protected readonly length = computed(() =>
    Math.max(1, this.durationMsecs() || this.sound().duration() * 1000 || 0),
  );
  protected readonly share = computed(() =>
    Math.min(100, (this.sound().position() * 100_000) / this.length()),
  );
  protected readonly time = computed(
    () => `${clockTime(this.sound().position() * 1000)} / ${clockTime(this.length())}`,
  );

  protected toggle(): void {
    if (!this.sound().playing()) this.started.emit();
    this.sound().toggle();
  }
}
