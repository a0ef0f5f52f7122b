import { Component, computed, inject } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { interval, map } from 'rxjs';
import { CallControlService } from '../../calls/contract/calls';
import { NotificationToastsComponent } from '../../notifications/shared/notification-toasts';
import { AppRef } from '../../shell/contract/layout';
import { dataEventToSignal } from '../../shell/contract/signals';
import { CallCardComponent } from './call-card.component';

const order = { Ringing: 0, Open: 1, Hold: 2, Ended: 3 };

/** The user's calls, over whatever else is on the screen; the one that waits for an answer first. */
@Component({
  selector: 'call-cards',
  imports: [CallCardComponent, NotificationToastsComponent],
  template: `
    @for (call of calls(); track call.callId) {
      <call-card [call]="call" [others]="calls()" [now]="now()" />
    }
    <notification-toasts />
  `,
  styles: `
    /* What lies between the cards stays in reach. */
    :host { display: grid; justify-items: end; gap: var(--space-3); padding: 4.25rem var(--space-4) 0; pointer-events: none; }
    :host > * { pointer-events: auto; }
  `,
})
export class CallCardsComponent {
  private readonly list = dataEventToSignal(inject(CallControlService).ownActiveCalls);
  protected readonly calls = computed(() =>
    [...(this.list()?.calls ?? [])].sort((a, b) => order[a.state] - order[b.state]),
  );
  protected readonly now = toSignal(interval(1000).pipe(map(() => Date.now())), { initialValue: Date.now() });

  constructor() {
    inject(AppRef).setLayoutingPreferences({ sizes: [{}], transparent: true, preventAppFocus: true });
  }
}
