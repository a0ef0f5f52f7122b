import { Component, computed, input } from '@angular/core';
import { NumberFormatHelper } from '#foundation/format/numbers';

/** How far something has come, as a ring with the percentage. */
@Component({
  selector: 'progress-indicator',
  host: {
    role: 'progressbar',
    'aria-valuemin': '0',
    'aria-valuemax': '100',
    '[attr.aria-valuenow]': 'progress()',
  },
  template: `
    <svg viewBox="0 0 20 20" aria-hidden="true">
      <circle cx="10" cy="10" r="8" />
      <circle cx="10" cy="10" r="8" class="done" pathLength="100" [attr.stroke-dashoffset]="100 - progress()" />
    </svg>
    <span class="num">{{ percent() }}</span>
  `,
  styles: `
    :host { display: inline-flex; align-items: center; gap: var(--space-2); }
    svg { width: 1.25rem; transform: rotate(-90deg); }
    circle { fill: none; stroke: var(--border); stroke-width: 3; }
    .done { stroke: var(--accent); stroke-dasharray: 100; transition: stroke-dashoffset 0.2s; }
  `,
})
export class ProgressIndicatorComponent {
  readonly progress = input.required<number>();
  protected readonly percent = computed(() => NumberFormatHelper.formatPercent(this.progress()));
}
