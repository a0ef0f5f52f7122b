import { Component, computed, inject, input } from '@angular/core';
import { getLogger } from '../../../foundation/contract/logging';
import { CallControlService } from '../../calls/contract/calls';
import { NotificationService } from '../../notifications/contract/notifications';
import { TranslatePipe } from '../../widgets/translate';
import { type PersonPresence, PresenceService, type RoutePresence } from '../contract/presence';
import { latestOf } from './latest-of';
import { injectPickup } from './pickup';

const log = getLogger('PickupCall');

/** Takes over a call that rings at somebody else; absent while none does. */
@Component({
  selector: 'pickup-call-button',
  imports: [TranslatePipe],
  template: `
    @if (callId(); as id) {
      <button type="button" class="btn btn-s" (click)="pickupCall($event, id)">
        {{ 'generic.pickup.' + (own() ? 'own' : 'other') | translate }}
      </button>
    }
  `,
})
export class PickupCallComponent {
  /** Given, or else looked up by address or line. */
  readonly presence = input<PersonPresence | RoutePresence>();
  readonly personJid = input<string>();
  readonly routeId = input<number>();

  private readonly calls = inject(CallControlService);
  private readonly presences = inject(PresenceService);
  private readonly notifications = inject(NotificationService);

  private readonly observedPerson = latestOf(() =>
    !this.presence() && this.personJid()
      ? this.presences.observePersonPresence(this.personJid(), undefined, 0)
      : undefined,
  );
  private readonly observedRoute = latestOf(() =>
    !this.presence() && this.routeId() ? this.presences.observeRoutePresence(0, this.routeId()!) : undefined,
  );
  private readonly status = computed(
    () => (this.presence() ?? this.observedPerson() ?? this.observedRoute())?.phoneStatus,
  );
  private readonly pickup = injectPickup();
  protected readonly callId = computed(() => this.pickup.callIdOf(this.status()));
  protected readonly own = computed(() => this.pickup.isMine(this.status()));

  protected pickupCall(event: Event, callId: string): void {
    event.stopPropagation();
    const id = this.status()?.id;
    const isRoute = 'routeStatus' in (this.status() ?? {});
    this.calls.pickup(callId, isRoute ? { routeId: id } : { personId: id }, 'Audio').then(
      (success) => success || this.notifications.publishError(undefined, { key: 'people.pickup.failed' }),
      (error: unknown) => {
        log.reason('The call was not picked up', error)();
        this.notifications.publishError(error, { key: 'people.pickup.failed' });
      },
    );
  }
}
