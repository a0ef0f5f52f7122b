import { Component, computed, input } from '@angular/core';

export interface Bar {
  readonly label: string;
  /** How long it is; the text says what it means. */
  readonly value: number;
  readonly text: string;
  /** A colour of the style sheet, as in `--data-accepted`. */
  readonly colour: string;
  /** Why somebody should look at it. */
  readonly warning?: string;
}

/** Figures under each other, each on a bar, so that one sees from afar which is the largest. */
@Component({
  selector: 'cc-bars',
  host: { role: 'list' },
  template: `
    @for (bar of bars(); track $index) {
      <div role="listitem" [class.bad]="bar.warning" [style.--c]="'var(' + bar.colour + ')'" [style.--n.%]="bar.value / scale() * 100">
        <span class="cut muted" [title]="bar.label">{{ bar.label }}</span>
        @if (bar.warning) { <i class="icon icon-s icon-warning" role="img" [title]="bar.warning" [attr.aria-label]="bar.warning"></i> }
        <b class="num">{{ bar.text }}</b>
      </div>
    }
  `,
  styles: `
    :host { display: grid; gap: 2px; font-size: var(--text-caption); line-height: var(--line-caption); }
    div {
      display: flex;
      align-items: center;
      gap: var(--space-2);
      padding-inline: var(--space-1);
      position: relative;
      isolation: isolate;
    }
    div::before {
      content: '';
      position: absolute;
      inset: 0 auto 0 0;
      z-index: -1;
      width: var(--n);
      border-radius: 3px;
      background: color-mix(in srgb, var(--c) 30%, transparent);
      forced-color-adjust: none;
    }
    b { margin-inline-start: auto; white-space: nowrap; }
    .bad :is(b, .icon) { color: var(--danger); }
    .bad .icon { margin-inline-end: calc(-1 * var(--space-1)); }
  `,
})
export class BarsComponent {
  readonly bars = input.required<readonly Bar[]>();
  /** The value that fills the width, where several lists are compared. */
  readonly max = input(0);

  protected readonly scale = computed(
    () => Math.max(this.max(), ...this.bars().map(({ value }) => value)) || 1,
  );
}
