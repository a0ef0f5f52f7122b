import { booleanAttribute, Component, computed, inject, input } from '@angular/core';
import { LoginService } from '#api/contract/login';
import { popupForRegistrations } from '#features/settings/shared/registrations-popup';
import { TranslateService } from '#foundation/contract/texts';
import { latestOf } from '#ui/frame/contract/signals';
import { PopupAnchorDirective } from '#ui/frame/shared/popup-anchor';
import { AvatarPictureComponent } from '#ui/widgets/avatar';
import { TooltipDirective } from '#ui/widgets/tooltip';
import { popupForDialCard } from '../contract/dial-card';
import { PresenceService } from '../contract/presence';
import { dialoutNumberOfRoute } from './dialout-number';
import { deviceSignOf, routeSignOf } from './presence-sign';

/** Whether a line can be reached right now; a click offers to call it. */
@Component({
  selector: 'route-status-indicator',
  imports: [AvatarPictureComponent, PopupAnchorDirective, TooltipDirective],
  template: `
    <button type="button" [text-tooltip]="text()" [clickPopup]="card" [hoverPopup]="phones">
      <ui-avatar icon="route" [presence]="sign()" />
      @if (ownSign(); as own) { <ui-avatar icon="deskphone" [presence]="own" /> }
    </button>
    @if (showText()) { <span class="muted">{{ text() }}</span> }
  `,
  host: { class: 'line' },
  styles:
    'button { display: inline-flex; gap: var(--space-1); border-radius: var(--radius-m); cursor: pointer; }',
})
export class RouteStatusIndicatorComponent {
  readonly routeId = input.required<number>();
  /** Beside the sign, and not only when the mouse is over it. */
  readonly showText = input(false, { transform: booleanAttribute });

  private readonly presences = inject(PresenceService);
  private readonly login = inject(LoginService);
  private readonly texts = inject(TranslateService);
  private readonly presence = latestOf(() => this.presences.observeRoutePresence(0, this.routeId()));
  protected readonly sign = computed(() => {
    const presence = this.presence();
    return presence && routeSignOf(presence);
  });
  /** On a line of a group, whether one's own phone takes part says as much as the line. */
  protected readonly ownSign = computed(() => {
    const presence = this.presence();
    const phones = (presence?.isOfGroup && presence.phoneStatus?.routeDeviceStatuses) || [];
    const own = phones.find(({ personId }) => personId && personId === this.login.user.value?.userPersonId);
    return own && deviceSignOf(own);
  });
  protected readonly text = computed(() => {
    const line = this.texts.getTranslation(`presence.${this.sign() ?? 'offline'}`);
    const own = this.ownSign();
    if (!own) return line;
    const phone = this.texts.getTranslation(`presence.${own}`);
    return this.texts.getTranslation('people.line.withOwnPhone', [line, phone]);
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
  protected readonly phones = popupForRegistrations(this.routeId);
}
