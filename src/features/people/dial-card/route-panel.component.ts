import { Component, computed, inject, input, signal } from '@angular/core';
import type { Data } from '#api/contract/messages';
import { DndUpdate } from '#api/messages/call-actions';
import type { RouteDeviceStatus } from '#api/messages/phone-status';
import { RouteDndUpdate } from '#api/messages/routes';
import { DialTargetDisplayHelper } from '#features/calls/shared/dial-target';
import { VoipSettingsInfoService } from '#features/settings/contract/voip-settings';
import { VoipSettingsUpdateService } from '#features/settings/contract/voip-settings-update';
import { getLogger } from '#foundation/contract/logging';
import { EntityDisplayService } from '#ui/frame/contract/entity-display';
import { NotificationService } from '#ui/frame/contract/notifications';
import { dataEventToSignal } from '#ui/frame/contract/signals';
import { TranslatePipe } from '#ui/widgets/translate';
import type { RoutePresence } from '../contract/presence';
import { deviceSignOf } from '../shared/presence-sign';

const log = getLogger('RoutePanel');

/** Whose telephones ring on a line, and whether it may ring at all if it is the user's own. */
@Component({
  selector: 'route-panel',
  imports: [TranslatePipe],
  template: `
    @if (settings(); as settings) {
      <label class="setting">
        <span>{{ 'profile.routing.table.dnd' | translate }}</span>
        <input
          #box
          class="switch"
          type="checkbox"
          role="switch"
          [checked]="settings.dnd"
          [attr.aria-busy]="busy()"
          (change)="updateDnd(box.checked)"
        />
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
  private readonly notifications = inject(NotificationService);
  private readonly displays = inject(EntityDisplayService);
  private readonly info = dataEventToSignal(inject(VoipSettingsInfoService).voipSettingsInfo);
  protected readonly settings = computed(() =>
    this.info()?.routeSettings?.find(({ routeId }) => routeId === this.route().routeId),
  );
  /** With which line the user calls. */
  protected readonly isActive = computed(() => this.info()?.activeRouteId === this.route().routeId);
  protected readonly busy = signal(false);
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

  protected async updateDnd(newDnd: boolean): Promise<void> {
    if (this.busy()) return;
    this.busy.set(true);
    const { routeId } = this.route();
    const dndUpdate = DndUpdate.of({ updateType: 'DndOnly', newDnd });
    try {
      await this.updates.setDnd(undefined, [RouteDndUpdate.of({ routeId, dndUpdate })]);
    } catch (error) {
      this.notifications.publishError(error, { key: 'profile.routing.dnd.failed' });
    }
    this.busy.set(false);
  }
}
