/*
 * Lays out a card for each of the user's calls that is to be displayed here, with the
 * notifications below. The own calls, the displayed ones and the minimized flag shared through
 * CallActions decide which cards appear; one clock signal serves them all. Once minimized, running
 * calls lose their cards, and in a small window the first of them becomes a pill instead.
 */
import { Component, computed, effect, inject } from '@angular/core';
import { WindowHelper } from '../../../foundation/contract/windows';
import type { Call } from '../../calls/contract/call-model';
import { displayedHere } from '../../notifications/contract/notification-display';
import { FitWindowDirective } from '../../notifications/shared/fit-window';
import { NotificationToastsComponent } from '../../notifications/shared/notification-toasts';
import { AppRef } from '../../shell/contract/layout';
import { CallActions } from './call-actions';
import { CallCardComponent } from './call-card.component';
import { CallPillComponent } from './call-pill.component';
import { ownCalls, secondsTick } from './own-calls';

/** The user's calls, over whatever else is on the screen. */
@Component({
  selector: 'call-cards',
  imports: [CallCardComponent, CallPillComponent, FitWindowDirective, NotificationToastsComponent],
  host: { '[class.alone]': 'alone' },
  template: `
    <div fitWindow>
      @for (call of shown(); track call.callId) {
        <call-card [call]="call" [others]="calls()" [now]="now()" />
      }
      @if (pill(); as call) { <call-pill [call]="call" [now]="now()" /> }
      <notification-toasts />
    </div>
  `,
  styles: `
    /* What lies between the cards stays in reach. */
    :host { display: block; padding: 4.25rem var(--space-4) 0; pointer-events: none; }
    :host(.alone) { padding: 0; }
    div { display: grid; justify-items: end; gap: var(--space-3); }
    div > * { pointer-events: auto; }
    call-pill { width: 100%; }
  `,
})
export class CallCardsComponent {
  private readonly app = inject(AppRef);
  private readonly minimized = inject(CallActions).minimized;
  protected readonly calls = ownCalls();
  protected readonly now = secondsTick();
  /** In the notification window there is nothing else. */
  protected readonly alone = WindowHelper.inWindow('Notification');
  private readonly displayed = displayedHere();
  /**
   * Only these can be minimized; a call in another state keeps its card.
   */
  private readonly running = computed(() =>
    this.calls().filter(({ state }) => state === 'Open' || state === 'Hold'),
  );
  /**
   * With an 'Open' and an 'Ended' call displayed, minimizing leaves only the card of the 'Ended'
   * one.
   */
  protected readonly shown = computed(() => {
    const { calls } = this.displayed();
    // Compares ids, so the displayed calls need not be the same objects as the own ones.
    const isShown = ({ callId }: Call) => calls.some((call) => call.callId === callId);
    return this.calls().filter(
      (call) => isShown(call) && !(this.minimized() && this.running().includes(call)),
    );
  });
  /** The top bar of a small window has no room for it. */
  protected readonly pill = computed(() =>
    this.minimized() && this.app.viewPortInfo().small ? this.running()[0] : undefined,
  );

  constructor() {
    this.app.setLayoutingPreferences({ sizes: [{}], transparent: true, preventAppFocus: true });
    // The next talk begins with all that can be done in it.
    effect(() => {
      // The flag lives in a root service and outlasts the calls; without this reset the next call
      // would lose its card as soon as it is running.
      if (!this.running().length) this.minimized.set(false);
    });
  }
}
