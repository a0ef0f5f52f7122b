import { Component, DestroyRef, inject, input, signal } from '@angular/core';
import { audioLevelPidCount, nextMeter, restingMeter } from './meter';

const periodMsecs = 50;

/** How loud it is now, with a mark at the loudest moment of the last seconds. */
@Component({
  selector: 'webrtc-level-meter',
  template: `
    @for (segment of scale; track segment) {
      <i [class.on]="segment <= meter().level" [class.peak]="segment === meter().peak"></i>
    }
  `,
  host: {
    role: 'meter',
    'aria-valuemin': '0',
    '[attr.aria-valuemax]': 'scale.length',
    '[attr.aria-valuenow]': 'readableAudioLevel()',
  },
  styles: `
    :host { display: flex; gap: 3px; height: 0.75rem; }
    i { flex: 1; border-radius: 2px; background: var(--pressed); }
    .on { background: var(--call-active); }
    .peak { background: var(--text-muted); }
  `,
})
export class LevelMeterComponent {
  readonly level = input.required<() => number>();

  protected readonly scale = Array.from({ length: audioLevelPidCount }, (_, i) => i + 1);
  protected readonly meter = signal(restingMeter);

  constructor() {
    const timer = setInterval(
      () => this.meter.update((meter) => nextMeter(meter, this.level()())),
      periodMsecs,
    );
    inject(DestroyRef).onDestroy(() => clearInterval(timer));
  }

  protected readableAudioLevel(): number {
    return Math.max(0, Math.min(audioLevelPidCount, this.meter().level));
  }
}
