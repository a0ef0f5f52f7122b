import { Component, inject, input } from '@angular/core';
import { LayoutManager } from '#ui/frame/contract/layout';
import { TranslatePipe } from '#ui/widgets/translate';

/** Says that the connection has just dropped, at an edge where it neither moves nor covers what somebody is using. */
@Component({
  selector: 'connection-lost-sign',
  imports: [TranslatePipe],
  host: {
    class: 'banner tone-warning no-print',
    role: 'status',
    '[class.ink]': 'layout.viewPortInfo().small',
  },
  template: `
    <i class="icon icon-offline" aria-hidden="true"></i>
    <span class="cut">{{ (isGuest() ? 'guest.noConnection' : 'people.reach.NoConnection') | translate }}</span>
  `,
  styles: `
    :host {
      --icon: 0.875rem;
      position: fixed;
      inset: auto var(--center-right) 0 var(--center-left);
      z-index: 15; /* below menus and popups */
      justify-content: center;
      padding-block: 0;
      border-radius: 0;
      font-size: var(--text-caption);
      line-height: var(--line-caption);
      pointer-events: none;
    }
    /* Below the title, as also popups have one there; nothing is above a talk that fills the screen. */
    :host(.ink) {
      inset: max(var(--center-top) - var(--free-at-top), var(--line-caption)) 0 auto;
      z-index: 9000;
      translate: 0 -100%;
    }
  `,
})
export class ConnectionLostSignComponent {
  protected readonly layout = inject(LayoutManager);
  /** Whom nobody calls. */
  readonly isGuest = input.required<boolean>();
}
