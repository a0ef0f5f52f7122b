import { booleanAttribute, Component, computed, input, output, viewChild } from '@angular/core';
import { clockTime } from '#foundation/format/short-duration';
import { playableSound, soundFile } from './playable-sound';
import { PlayButtonComponent, PlaybackDirective } from './playback';
import { TooltipDirective } from './tooltip';
import { TranslatePipe } from './translate';

/** Plays a voice message or a recording. */
@Component({
  selector: 'sound-player',
  imports: [PlayButtonComponent, PlaybackDirective, TooltipDirective, TranslatePipe],
  host: { class: 'player' },
  template: `
    <play-button [playing]="sound.playing()" (click)="sound.toggle()" />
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
    @if (sound.failed()) {
      <span class="caption failed" role="alert">{{ 'timeline.player.failed' | translate }}</span>
    } @else {
      <span class="num caption muted">{{ time() }}</span>
    }
    @if (!compact()) {
      <span class="volume">
        <button
          type="button"
          class="btn btn-icon btn-quiet btn-s"
          [attr.aria-label]="'timeline.player.mute' | translate"
          [attr.aria-pressed]="!sound.volume()"
          (click)="sound.setVolume(sound.volume() ? 0 : 1)"
        >
          <i [class]="'icon icon-speaker' + (sound.volume() ? '' : '-off')" aria-hidden="true"></i>
        </button>
        <span class="popup">
          <input
            #level
            type="range"
            min="0"
            max="1"
            step="0.05"
            [value]="sound.volume()"
            [attr.aria-label]="'timeline.player.volume' | translate"
            [style.--value.%]="sound.volume() * 100"
            (input)="sound.setVolume(level.valueAsNumber)"
          />
        </span>
      </span>
      <a
        class="btn btn-icon btn-quiet btn-s"
        download
        [href]="downloadUrl()"
        [text-tooltip]="'audio.download' | translate"
        (click)="$event.stopPropagation(); started.emit()"
      >
        <i class="icon icon-download" aria-hidden="true"></i>
      </a>
    }
    <audio #sound="playback" playback [src]="source()" (playing)="started.emit()"></audio>
  `,
  styles: `
    :host { padding-inline-end: var(--space-3); }
    .failed { color: var(--danger); }
    a { color: inherit; }
    .volume { position: relative; }
    .popup { display: none; position: absolute; inset: auto 0 100% auto; padding: var(--space-2); }
    /* Phones have keys for it. */
    @media (width < 22.5rem) {
      .volume { display: none; }
    }
    .volume:is(:hover, :focus-within) > .popup { display: block; }
    input {
      appearance: none;
      min-width: 1.5rem;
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
  /** Without the volume and the file, where there is no room for them. */
  readonly compact = input(false, { transform: booleanAttribute });
  /** Somebody listens to it, here or to a copy. */
  readonly started = output();

  private readonly sound = viewChild.required(PlaybackDirective);

  private readonly knownLength = computed(() => this.durationMsecs() || this.sound().duration() * 1000);
  protected readonly length = computed(() => Math.max(1, this.knownLength()));
  protected readonly share = computed(() =>
    Math.min(100, (this.sound().position() * 100_000) / this.length()),
  );
  protected readonly time = computed(() => {
    const total = this.knownLength() ? clockTime(this.length()) : '–';
    return `${clockTime(this.sound().position() * 1000)} / ${total}`;
  });

  protected readonly source = computed(() => playableSound(this.url()));
  protected readonly downloadUrl = computed(() => soundFile(this.url()));
}
