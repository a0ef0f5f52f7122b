import { Component } from '@angular/core';
import { TranslatePipe } from '#ui/widgets/translate';

/** Says that the connection has just dropped, without keeping anybody from working. */
@Component({
  selector: 'connection-lost-sign',
  imports: [TranslatePipe],
  host: { class: 'ink', role: 'status' },
  template: `
    <i class="icon icon-offline" aria-hidden="true"></i>
    <span class="visually-hidden">{{ 'connection.offline' | translate }}</span>
  `,
  styles: `
    :host {
      position: fixed;
      inset-block-end: 10.5rem; /* above the message box and its buttons */
      inset-inline-end: 25px;
      z-index: 9000;
      display: grid;
      place-items: center;
      width: 35px;
      height: 35px;
      border-radius: var(--radius-full);
      pointer-events: none;
    }
  `,
})
export class ConnectionLostSignComponent {}
