import { Component, computed, inject, input } from '@angular/core';
import type { Data } from '#api/contract/messages';
import type { RouteDeviceStatus } from '#api/messages/phone-status';
import { DialTargetDisplayHelper } from '#features/calls/shared/dial-target';
import { VoipSettingsInfoService } from '#features/settings/contract/voip-settings';
import { VoipSettingsUpdateService } from '#features/settings/contract/voip-settings-update';
import { bindRequest } from '#features/settings/shared/binding';
import { updatesOfLines } from '#features/settings/shared/dnd-changes';
import { SettingBoxDirective } from '#features/settings/shared/setting-box.directive';
import { getLogger } from '#foundation/contract/logging';
import { EntityDisplayService } from '#ui/frame/contract/entity-display';
import { dataEventToSignal } from '#ui/frame/contract/signals';
import { TranslatePipe } from '#ui/widgets/translate';
import type { RoutePresence } from '../contract/presence';
import { deviceSignOf } from '../shared/presence-sign';

const log = getLogger('RoutePanel');

/** Whose telephones ring on a line, and whether it may ring at all if it is the user's own. */
@Component({
  selector: 'route-panel',
  imports: [SettingBoxDirective, TranslatePipe],
  template: `
    @if (settings()) {
      <label class="setting">
        <span>{{ 'profile.routing.table.dnd' | translate }}</span>
        <input class="switch" role="switch" [setting]="dnd" />
      </label>
    }
    @if (settings() && !isActive()) {
      <button class="btn btn-s" type="button" (click)="activate()">{{ 'people.line.activate' | translate }}</button>
    }
    @if (devices().length) {
      <h4 class="caption muted">{{ 'app.routeVcard.registrations' | translate }}</h4>
      <ul>
        @for (device of devices(); track device.deviceId) {
          <li class="line">
            <span
              [class]="'presence presence-' + signOf(device)"
              role="img"
              [attr.aria-label]="'presence.' + signOf(device) | translate"
            ></span>
            <i [class]="'icon icon-s muted ' + iconOf(device)" aria-hidden="true"></i>
            <span class="cut">{{ device.fullDisplay }}</span>
          </li>
        }
      </ul>
    } @else if (route().phoneStatus) {
      <p class="caption muted">{{ 'people.line.noDevices' | translate }}</p>
    }
  `,
  styles: 'ul { display: grid; gap: var(--space-2); margin: 0; padding: 0; list-style: none; }',
})
export class RoutePanelComponent {
  readonly route = input.required<RoutePresence>();

  private readonly updates = inject(VoipSettingsUpdateService);
  private readonly displays = inject(EntityDisplayService);
  private readonly info = dataEventToSignal(inject(VoipSettingsInfoService).voipSettingsInfo);
  protected readonly settings = computed(() =>
    this.info()?.routeSettings?.find(({ routeId }) => routeId === this.route().routeId),
  );
  /** What colleagues read beside the line stays. */
  protected readonly dnd = bindRequest<boolean>(
    computed(() => this.settings()?.dnd),
    (dnd) =>
      this.updates.setDnd(0, ({ routeSettings = [] }) => ({
        lines: updatesOfLines(
          routeSettings.filter(({ routeId }) => routeId === this.route().routeId),
          { dnd },
        ),
      })),
    { errorKey: 'profile.routing.dnd.failed' },
  );
  /** With which line the user calls. */
  protected readonly isActive = computed(() => this.info()?.activeRouteId === this.route().routeId);
  /** Those that can ring come first. */
  protected readonly devices = computed(() => {
    const devices =
      this.route().phoneStatus?.routeDeviceStatuses?.filter(({ fullDisplay }) => fullDisplay) ?? [];
    const isOff = ({ deviceStatus }: Data<RouteDeviceStatus>) =>
      Number((deviceStatus ?? 'Offline') === 'Offline');
    return devices.toSorted(
      (a, b) => isOff(a) - isOff(b) || (a.fullDisplay ?? '').localeCompare(b.fullDisplay ?? ''),
    );
  });

  protected iconOf = ({ deviceId }: Data<RouteDeviceStatus>) =>
    DialTargetDisplayHelper.getDeviceIconCss(this.displays, deviceId);
  protected readonly signOf = deviceSignOf;

  protected activate(): void {
    const { routeId } = this.route();
    this.updates
      .updateActiveRoute(routeId)
      .catch((error: unknown) => log.reason(`Update active route id to ${routeId}`, error)());
  }
}
