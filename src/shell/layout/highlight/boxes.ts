import { Component, input } from '@angular/core';
import type { Box } from '#ui/frame/contract/view-port';

const place = {
  '[style.left.px]': 'box().left',
  '[style.top.px]': 'box().top',
  '[style.width.px]': 'box().width',
  '[style.height.px]': 'box().height',
  '[style.z-index]': 'zIndex()',
};

/** Dims all but one element, to which a guide points. */
@Component({
  selector: 'highlight-box',
  template: '',
  host: place,
  styles: `
    :host {
      position: fixed;
      pointer-events: none;
      box-sizing: content-box;
      padding: var(--space-1);
      margin: calc(-1 * var(--space-1));
      border-radius: var(--radius-s);
      outline: 3px solid var(--accent-solid);
      box-shadow: 0 0 0 200vmax rgb(0 0 0 / 0.45);
    }
  `,
})
export class HighlightBoxComponent {
  readonly box = input.required<Required<Box>>();
  readonly zIndex = input.required<number>();
}

/** Shows for a moment which app is meant. */
@Component({
  selector: 'ping-box',
  template: '',
  host: place,
  styles: `
    :host {
      position: fixed;
      pointer-events: none;
      outline: 2px solid var(--accent);
      outline-offset: -2px;
      animation: ping 1s var(--ease) forwards;
    }
    @keyframes ping {
      to { outline-color: transparent; }
    }
  `,
})
export class PingBoxComponent {
  readonly box = input.required<Required<Box>>();
  readonly zIndex = input.required<number>();
}
