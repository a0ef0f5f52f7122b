import { Component, computed, effect, inject, input, signal } from '@angular/core';
import { getLogger } from '../../../foundation/contract/logging';
import { PopupAnchorDirective } from '../../shell/shared/popup-anchor';
import { AvatarComponent } from '../../widgets/avatar';
import { TooltipDirective } from '../../widgets/tooltip';
import { TranslatePipe } from '../../widgets/translate';
import { popupForDialCard } from '../contract/dial-card';
import { PresenceService, type RoutePresence } from '../contract/presence';
import { dialoutNumberOfRoute } from './dialout-number';
import { routeSignOf } from './presence-sign';

const log = getLogger('RouteStatus');

/** Whether a line can be reached right now; a click offers to call it. */
@Component({
  selector: 'route-status-indicator',
  imports: [AvatarComponent, PopupAnchorDirective, TooltipDirective, TranslatePipe],
  template: `
    <button type="button" [text-tooltip]="'presence.' + (sign() ?? 'offline') | translate" [clickPopup]="card">
      <ui-avatar icon="route" [presence]="sign()" />
    </button>
  `,
  styles: 'button { border-radius: 50%; cursor: pointer; }',
})
export class RouteStatusIndicatorComponent {
  readonly routeId = input.required<number>();

  private readonly presences = inject(PresenceService);
  private readonly presence = signal<RoutePresence | undefined>(undefined);
  protected readonly sign = computed(() => {
    const presence = this.presence();
    return presence && routeSignOf(presence);
  });
  /** What the line would be called by, which is the target of a redirection if there is one. */
  readonly dialoutNumber = computed(() => {
    const presence = this.presence();
    return presence && dialoutNumberOfRoute(presence);
  });
  protected readonly card = popupForDialCard(() => ({
    phoneNumber: this.dialoutNumber(),
    routeId: this.routeId(),
  }));

  constructor() {
    effect((onCleanup) => {
      const following = this.presences.observeRoutePresence(0, this.routeId()).subscribe({
        next: (presence) => this.presence.set(presence),
        error: (error) => log.reason('Observe route presence', error)(),
      });
      onCleanup(() => following.unsubscribe());
    });
  }
}
