import { Component, computed, inject } from '@angular/core';
import { Route, type RouteSettings } from '#api/messages/routes';
import { EntityDisplayComponent } from '#ui/forms/shared/entity-display.component';
import { RightsService } from '#ui/frame/contract/rights';
import { dataEventToSignal } from '#ui/frame/contract/signals';
import { PopupAnchorDirective } from '#ui/frame/shared/popup-anchor';
import { TooltipDirective } from '#ui/widgets/tooltip';
import { TranslatePipe } from '#ui/widgets/translate';
import { VoipSettingsInfoService } from '../contract/voip-settings';
import { VoipSettingsUpdateService } from '../contract/voip-settings-update';
import { bindRequest } from '../shared/binding';
import { hideNumber, hidesNumber } from '../shared/hidden-number';
import { popupForRoutes } from './manage-routes-popup';

/** From which lines the user calls without showing a number. */
@Component({
  selector: 'manage-hide-caller-id',
  imports: [EntityDisplayComponent, PopupAnchorDirective, TooltipDirective, TranslatePipe],
  template: `
    <div class="setting" [attr.aria-busy]="change.processing()">
      <div>
        <small>{{ 'settings.hideCallerId.hint' | translate }}</small>
        @if (!writable().length) { <small>{{ 'settings.teams.fixed' | translate }}</small> }
      </div>
      @if (writablePrivateRoutes().length) {
        <button
          class="btn"
          type="button"
          [disabled]="change.processing()"
          (click)="change.set({ routes: writablePrivateRoutes(), hidden: false })"
        >
          {{ 'manage-hide-caller-id.clearAll' | translate }}
        </button>
      }
      <button
        class="btn"
        type="button"
        [clickPopup]="manageHideCallerIdPopup"
        [disabled]="change.processing() || !writablePublicRoutes().length"
      >
        <i class="icon icon-plus" aria-hidden="true"></i>{{ 'generic.add' | translate }}
      </button>
    </div>
    @for (line of hidden(); track line.routeId) {
      <div class="setting">
        <div class="line">
          <entity-display
            className="Route"
            [id]="line.routeId"
            [fallback]="line.route?.name ?? ''"
            [showIcon]="true"
            [disableClick]="true"
          />
          <span class="num muted">{{ line.route?.internalNumber || line.route?.preferredIdentity }}</span>
        </div>
        @if (writablePrivateRoutes().includes(line)) {
          <button
            class="btn btn-icon btn-quiet"
            type="button"
            [text-tooltip]="'manage-hide-caller-id.remove' | translate"
            [disabled]="change.processing()"
            (click)="change.set({ routes: [line], hidden: false })"
          >
            <i class="icon icon-close" aria-hidden="true"></i>
          </button>
        }
      </div>
    }
  `,
})
export class ManageHideCallerIdComponent {
  private readonly updates = inject(VoipSettingsUpdateService);
  private readonly info = dataEventToSignal(inject(VoipSettingsInfoService).voipSettingsInfo);
  private readonly rights = dataEventToSignal(inject(RightsService).onRights);

  private readonly lines = computed(() => this.info()?.routeSettings ?? []);
  protected readonly hidden = computed(() => this.lines().filter(({ route }) => hidesNumber(route)));
  protected readonly writable = computed(() =>
    this.rights()?.has('AdminRoutePrivateIdentity')
      ? this.lines().filter((line) => line.route && line.redirectSettingAllowed)
      : [],
  );
  protected readonly writablePrivateRoutes = computed(() =>
    this.writable().filter(({ route }) => hidesNumber(route)),
  );
  protected readonly writablePublicRoutes = computed(() =>
    this.writable().filter(({ route }) => !hidesNumber(route)),
  );
  protected readonly manageHideCallerIdPopup = popupForRoutes(this.writablePublicRoutes, (line) =>
    this.change.set({ routes: [line], hidden: true }),
  );

  protected readonly change = bindRequest<{
    readonly routes: readonly RouteSettings[];
    readonly hidden: boolean;
  }>(
    computed(() => undefined),
    ({ routes, hidden }) =>
      this.updates.updateRoutes(
        0,
        new Map(routes.map(({ route = new Route() }) => [route.id, hideNumber(route, hidden)])),
      ),
    { errorKey: 'settings.hideCallerId.failed' },
  );
}
