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
      inset-block-start: calc(var(--center-top, 6.25rem) + var(--space-2)); /* below the bars and the line of a call, where people press */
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
  `,
})
export class ConnectionLostSignComponent {}
