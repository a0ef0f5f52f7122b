import { Component, computed, inject } from '@angular/core';
import { displayedHere } from '#features/notifications/shared/displayed-here';
import { NotificationToastsComponent } from '#features/notifications/shared/notification-toasts';
import { AppRef } from '#ui/frame/contract/layout';
import { TranslatePipe } from '#ui/widgets/translate';
import { DraggableCallsComponent } from './draggable-calls.component';

/** Calls and notifications in a place of their own, for whoever wants nothing to lie over their work. */
@Component({
  selector: 'notification-area',
  imports: [DraggableCallsComponent, NotificationToastsComponent, TranslatePipe],
  host: { class: 'stack', 'tour-step': 'general.events' },
  template: `
    <draggable-calls [calls]="single()" [conferences]="[...displayed().conferences]" />
    <notification-toasts />
    @if (isEmpty()) {
      <p class="empty muted">{{ 'app.notification.none' | translate }}</p>
    }
  `,
  styles: ':host { padding: var(--space-2); }',
})
export class NotificationAreaComponent {
  protected readonly displayed = displayedHere();
  protected readonly single = computed(() =>
    this.displayed().calls.filter(({ conferenceId }) => !conferenceId),
  );
  protected readonly isEmpty = computed(() => {
    const { calls, notifications } = this.displayed();
    return !calls.length && !notifications.length;
  });

  constructor() {
    const app = inject(AppRef);
    app.setTitle('app.notification', undefined, 'icon-bell');
    app.setLayoutingPreferences({ sizes: [{ width: 340 }, { width: 280 }], stretchable: true });
  }
}
