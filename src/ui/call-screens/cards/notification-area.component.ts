import { Component, computed, inject } from '@angular/core';
import { displayedHere } from '../../notifications/contract/notification-display';
import { NotificationToastsComponent } from '../../notifications/shared/notification-toasts';
import { AppRef } from '../../shell/contract/layout';
import { TranslatePipe } from '../../widgets/translate';
import { CallCardComponent } from '../shared/call-card.component';
import { ConferenceCallComponent } from '../shared/conference-call.component';
import { secondsTick } from '../shared/own-calls';

/** Calls and notifications in a place of their own, for whoever wants nothing to lie over their work. */
@Component({
  selector: 'notification-area',
  imports: [CallCardComponent, ConferenceCallComponent, NotificationToastsComponent, TranslatePipe],
  host: { class: 'stack', 'tour-step': 'general.events' },
  template: `
    @for (call of displayed().calls; track call.callId) {
      <call-card [call]="call" [now]="now()" [floating]="false" />
    }
    @for (conference of displayed().conferences; track conference[0]) {
      <conference-call [calls]="conference[1]" [now]="now()" />
    }
    <notification-toasts />
    @if (isEmpty()) {
      <p class="empty muted">{{ 'app.notification.none' | translate }}</p>
    }
  `,
  styles: ':host { padding: var(--space-2); }',
})
export class NotificationAreaComponent {
  protected readonly displayed = displayedHere();
  protected readonly now = secondsTick();
  protected readonly isEmpty = computed(() => {
    const { calls, notifications } = this.displayed();
    return !calls.length && !notifications.length;
  });

  constructor() {
    const app = inject(AppRef);
    app.setTitle('app.notification', undefined, 'icon-bell');
    app.setLayoutingPreferences({ sizes: [{ width: 280 }, { width: 340 }], stretchable: true });
  }
}
