import { Component, computed, DestroyRef, effect, inject } from '@angular/core';
import { ConferenceCallHelper } from '#features/calls/contract/call-model';
import { displayedHere } from '#features/notifications/shared/displayed-here';
import { NotificationToastsComponent } from '#features/notifications/shared/notification-toasts';
import { AppRef } from '#ui/frame/contract/layout';
import { TranslatePipe } from '#ui/widgets/translate';
import { CallPlaces } from '../shared/call-places';
import { DraggableCallsComponent } from './draggable-calls.component';

/** Calls and notifications in a place of their own, for whoever wants nothing to lie over their work. */
@Component({
  selector: 'notification-area',
  imports: [DraggableCallsComponent, NotificationToastsComponent, TranslatePipe],
  host: { class: 'stack', 'tour-step': 'general.events' },
  template: `
    @if (places.inSideBar()) { <draggable-calls [calls]="single()" [conferences]="conferences()" /> }
    <notification-toasts />
    @if (isEmpty()) {
      <p class="empty muted">{{ 'app.notification.none' | translate }}</p>
    }
  `,
  styles: ':host { --room: 100%; padding: var(--space-2); }',
})
export class NotificationAreaComponent {
  private readonly displayed = displayedHere();
  protected readonly places = inject(CallPlaces);
  private readonly shown = this.places.keepUsed(
    () => this.displayed().calls.filter((call) => this.places.placeOf(call) === 'Card'),
    'Card',
  );
  protected readonly single = computed(() => this.shown().filter(({ conferenceId }) => !conferenceId));
  protected readonly conferences = computed(() => [
    ...ConferenceCallHelper.filterConferenceCalls(this.shown()),
  ]);
  protected readonly isEmpty = computed(() => {
    return !this.shown().length && !this.displayed().notifications.length;
  });

  constructor() {
    const app = inject(AppRef);
    app.setTitle('app.notification', undefined, 'icon-bell');
    app.setLayoutingPreferences({ sizes: [{ width: 340 }, { width: 280 }], stretchable: true });
    effect(() => this.places.inSideBar.set(app.layoutInfo().visible));
    effect(() => {
      if (this.places.inSideBar()) this.places.room.set(app.visibleSize().height);
    });
    inject(DestroyRef).onDestroy(() => this.places.inSideBar.set(false));
  }
}
