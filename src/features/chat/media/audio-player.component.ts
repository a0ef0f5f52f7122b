import { Component, computed, inject, input, resource, viewChild } from '@angular/core';
import { getLogger } from '#foundation/contract/logging';
import { TranslateService } from '#foundation/contract/texts';
import { PlayButtonComponent, PlaybackDirective } from '#ui/widgets/playback';
import { TooltipDirective } from '#ui/widgets/tooltip';
import { TranslatePipe } from '#ui/widgets/translate';
import { formatRecordedTime } from '../box/voice-recording';
import { analyseSound } from './audio-levels';

const log = getLogger('AudioPlayer');
const barCount = 80;
const speeds = [1, 1.5, 2, 0.75];

/** Plays a voice message; its bars show where somebody speaks, and a click on them goes there. */
@Component({
  selector: 'audio-player',
  imports: [PlayButtonComponent, PlaybackDirective, TooltipDirective, TranslatePipe],
  host: { class: 'player' },
  template: `
    <play-button [playing]="sound.playing()" (click)="toggle()" />
    <div class="track">
      <svg viewBox="0 0 320 24" preserveAspectRatio="none" aria-hidden="true">
        @for (bar of previewBarSamples(); track $index) {
          <line
            [attr.x1]="$index * 4 + 2"
            [attr.x2]="$index * 4 + 2"
            [attr.y1]="12 - bar"
            [attr.y2]="12 + bar"
            [class.played]="$index / previewBarSamples().length < sound.position() / length()"
          />
        }
      </svg>
      <input
        type="range"
        min="0"
        step="0.1"
        [max]="length()"
        [value]="sound.position()"
        [attr.aria-label]="'timeline.player.position' | translate"
        [attr.aria-valuetext]="progressLabel()"
        (input)="sound.seek($event)"
      />
    </div>
    @if (sound.failed()) {
      <span class="caption failed" role="alert">{{ 'timeline.player.failed' | translate }}</span>
    } @else {
      <span class="num caption muted">{{ progressLabel() }}</span>
    }
    <button
      type="button"
      class="btn btn-quiet btn-s num"
      [text-tooltip]="'chat.player.speed' | translate"
      (click)="nextSpeed()"
    >
      {{ speedText() }}
    </button>
    <audio #sound="playback" playback src="{{ audioSource() }}" (playing)="analysed.value() || analysed.reload()"></audio>
  `,
  styles: `
    .track {
      flex: 1;
      position: relative;
      min-width: 4rem;
    }
    svg {
      display: block;
      width: 100%;
    }
    line {
      stroke: var(--text-muted);
      stroke-width: 2;
      stroke-linecap: round;
    }
    line.played {
      stroke: var(--accent);
    }
    input {
      position: absolute;
      inset: 0;
      width: 100%;
      margin: 0;
      opacity: 0;
      cursor: pointer;
    }
    .failed {
      color: var(--danger);
    }
    .track:has(:focus-visible) {
      outline: var(--focus-ring);
    }
  `,
})
export class AudioPlayerComponent {
  readonly audioSource = input.required<string>();

  private readonly sound = viewChild.required(PlaybackDirective);
  private readonly locale = inject(TranslateService).getUsedLocale();
  /** Asked for again when the message sounds, as it may have been out of reach. */
  protected readonly analysed = resource({
    params: () => this.audioSource(),
    loader: async ({ params }) => {
      try {
        return await analyseSound(params, barCount);
      } catch (error) {
        log.reason('failed to load audio data', error)();
        return undefined;
      }
    },
  });

  protected readonly length = computed(() => this.analysed.value()?.seconds ?? 1);
  protected readonly previewBarSamples = computed(() => {
    const levels = this.analysed.value()?.levels ?? Array<number>(barCount).fill(0);
    const loudest = Math.max(0.01, ...levels);
    return levels.map((level) => 1 + (level / loudest) * 9);
  });
  protected readonly progressLabel = computed(() =>
    [this.sound().position(), this.analysed.value()?.seconds]
      .map((seconds) => (seconds === undefined ? '–' : formatRecordedTime(seconds * 1000)))
      .join(' / '),
  );
  protected readonly speedText = computed(
    () => `${new Intl.NumberFormat(this.locale).format(this.sound().speed())}×`,
  );

  protected toggle(): void {
    // The line may have been down when the page was opened.
    if (!this.sound().playing() && !this.analysed.value()) this.analysed.reload();
    this.sound().toggle();
  }

  protected nextSpeed(): void {
    const sound = this.sound();
    sound.setSpeed(speeds[(speeds.indexOf(sound.speed()) + 1) % speeds.length]!);
  }
}
