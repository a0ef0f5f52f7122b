import { booleanAttribute, Component, computed, inject, input } from '@angular/core';
import { CallControlSettingsService } from '#features/calls/contract/call-control-settings';
import { CallControlService } from '#features/calls/contract/calls';
import { deviceTypeIcons } from '#features/calls/shared/dial-target';
import { getLogger } from '#foundation/contract/logging';
import { NotificationService } from '#ui/frame/contract/notifications';
import { dataEventToSignal } from '#ui/frame/contract/signals';
import { TooltipDirective } from '#ui/widgets/tooltip';
import { TranslatePipe } from '#ui/widgets/translate';
import type { PersonPresence, RoutePresence } from '../contract/presence';
import { injectPickup } from './pickup';

const log = getLogger('PickupCall');

/** Takes over a call that rings at somebody else; absent while none does. */
@Component({
  selector: 'pickup-call-button',
  imports: [TooltipDirective, TranslatePipe],
  template: `
    @if (callId(); as id) {
      @let text = 'generic.pickup.' + (own() ? 'own' : 'other') | translate;
      @if (brief()) {
        <button type="button" class="btn btn-icon btn-s" [text-tooltip]="text" (click)="pickupCall($event, id)">
          <i class="icon icon-pickup" aria-hidden="true"></i>
        </button>
      } @else {
        <button type="button" class="btn btn-s" (click)="pickupCall($event, id)">
          <i [class]="'icon ' + deviceIcon()" aria-hidden="true"></i>{{ text }}
        </button>
      }
    }
  `,
})
export class PickupCallComponent {
  readonly presence = input.required<PersonPresence | RoutePresence>();
  /** In a row, the name and the caller need the room. */
  readonly brief = input(false, { transform: booleanAttribute });

  private readonly calls = inject(CallControlService);
  private readonly notifications = inject(NotificationService);
  private readonly device = dataEventToSignal(inject(CallControlSettingsService).callDeviceSettings);
  /** Of the telephone that takes the call. */
  protected readonly deviceIcon = computed(() => deviceTypeIcons[this.device()?.type ?? 'WebRTC']);

  private readonly status = computed(() => this.presence().phoneStatus);
  private readonly pickup = injectPickup();
  protected readonly callId = computed(() => this.pickup.callIdOf(this.status()));
  protected readonly own = computed(() => this.pickup.isMine(this.status()));

  protected pickupCall(event: Event, callId: string): void {
    event.stopPropagation();
    const id = this.status()?.id;
    const isRoute = 'routeId' in this.presence();
    this.calls.pickup(callId, isRoute ? { routeId: id } : { personId: id }, 'Audio').then(
      (success) => success || this.notifications.publishError(undefined, { key: 'people.pickup.failed' }),
      (error: unknown) => {
        log.reason('The call was not picked up', error)();
        this.notifications.publishError(error, { key: 'people.pickup.failed' });
      },
    );
  }
}
