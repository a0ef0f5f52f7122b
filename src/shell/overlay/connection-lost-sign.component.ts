import { Component } from '@angular/core';
import { TranslatePipe } from '#ui/widgets/translate';

/** Says that the connection has just dropped, without keeping anybody from working. */
@Component({
  selector: 'connection-lost-sign',
  imports: [TranslatePipe],
  host: { class: 'ink line', role: 'status' },
  template: `
    <i class="icon icon-offline" aria-hidden="true"></i>
    {{ 'people.reach.NoConnection' | translate }}
  `,
  styles: `
    :host {
      position: fixed;
      inset-block-start: 6.75rem; /* below the bars: what is new, and what people press, is elsewhere */
      inset-inline: 0;
      z-index: 9000;
      width: fit-content;
      max-width: calc(100% - 2 * var(--space-3));
      margin-inline: auto;
      padding: var(--space-2) var(--space-3);
      border: 1px solid var(--border-strong);
      border-radius: var(--radius-l);
      pointer-events: none;
    }
    @media (width < 45rem) {
      :host { inset-block-start: 4.25rem; }
    }
  `,
})
export class ConnectionLostSignComponent {}
