import { Component, computed, inject, input, signal } from '@angular/core';
import type { DeviceSettings } from '../../../api/messages/call-actions';
import { Fax } from '../../../api/messages/devices';
import { RouteDeviceDndUpdate, RouteDndUpdate, type RouteSettings } from '../../../api/messages/routes';
import { createSearchMatchers } from '../../../foundation/contract/helpers';
import { CallControlSettingsService } from '../../calls/contract/call-control-settings';
import { RouteStatusIndicatorComponent } from '../../people/shared/route-status.component';
import { dataEventToSignal } from '../../shell/contract/signals';
import { TranslatePipe } from '../../widgets/translate';
import { SettingsPage } from '../contract/settings-app';
import { VoipSettingsUpdateService } from '../contract/voip-settings-update';
import { bindRequest, type SettingBinding } from '../shared/binding';
import { SettingComponent } from '../shared/setting.component';
import { SettingSwitchComponent } from '../shared/setting-controls.component';
import { telephonyOf } from '../shared/telephony-of';
import { type DndChange, type DndState, updateOf, updatesOfLines } from './dnd-changes';
import { RedirectionsComponent } from './redirections.component';

function matchesLine({ route, message }: RouteSettings, term: string): boolean {
  const { name, sortName, comment, internalNumber, preferredIdentity } = route ?? {};
  const texts = [name, sortName, comment, internalNumber, preferredIdentity, message];
  const known = texts.filter((text) => text !== undefined);
  return !term || createSearchMatchers(term).some((matches) => matches(known));
}

/** Who may disturb the user, on which line, and where all others go. */
@Component({
  selector: 'dnd-settings',
  imports: [
    RedirectionsComponent,
    RouteStatusIndicatorComponent,
    SettingComponent,
    SettingSwitchComponent,
    TranslatePipe,
  ],
  template: `
    <setting-switch label="settings.dnd" hint="settings.dnd.hint" [binding]="dnd" [disabled]="fixed()" />
    <ui-setting label="settings.dnd.message" hint="settings.dnd.message.hint">
      <input
        #message
        class="input"
        [attr.aria-label]="'settings.dnd.message' | translate"
        [placeholder]="'profile.placeholder.dnd' | translate"
        [value]="info()?.message ?? ''"
        [disabled]="fixed()"
        (change)="announce(message.value)"
      />
    </ui-setting>
    <setting-switch label="settings.knock" hint="settings.knock.hint" [binding]="knock" [disabled]="fixed()" />
    @for (line of lines(); track line.routeId) {
      <div class="setting line-settings" [hidden]="!found().includes(line)">
        <div class="line">
          <route-status-indicator [routeId]="line.routeId" />
          <strong class="grow cut">{{ line.route?.name || ('settings.line' | translate) }}</strong>
          @if (lines().length > 1) {
            <label class="choice">
              <input
                #lineDnd
                class="check"
                type="checkbox"
                [checked]="line.dnd"
                [disabled]="fixed()"
                (change)="changeLine(line, { dnd: lineDnd.checked })"
              />
              {{ 'settings.dnd' | translate }}
            </label>
            <label class="choice">
              <input
                #lineKnock
                class="check"
                type="checkbox"
                [checked]="!line.busyWhileTalking"
                [disabled]="fixed()"
                (change)="changeLine(line, { knock: lineKnock.checked })"
              />
              {{ 'settings.knock' | translate }}
            </label>
          }
        </div>
        @if (devicesOf(line); as devices) {
          <details [open]="devices.differ">
            <summary>{{ 'settings.dnd.devices' | translate }}</summary>
            @for (device of devices.settings; track device.deviceId) {
              <div class="line device">
                <span class="grow cut">{{ nameOf(device.deviceId) }}</span>
                <label class="choice">
                  <input
                    #deviceDnd
                    class="check"
                    type="checkbox"
                    [checked]="device.dnd"
                    [disabled]="fixed()"
                    (change)="changeDevice(line, device, { dnd: deviceDnd.checked })"
                  />
                  {{ 'settings.dnd' | translate }}
                </label>
                <label class="choice">
                  <input
                    #deviceKnock
                    class="check"
                    type="checkbox"
                    [checked]="!device.busyWhileTalking"
                    [disabled]="fixed()"
                    (change)="changeDevice(line, device, { knock: deviceKnock.checked })"
                  />
                  {{ 'settings.knock' | translate }}
                </label>
              </div>
            }
          </details>
        }
        @if (line.redirectSettingAllowed) {
          <route-redirections [line]="line" [personId]="personId()" />
        }
      </div>
    }
    @if (faxLines().length) {
      <button class="btn btn-quiet" type="button" (click)="showsFaxes.set(!showsFaxes())">
        {{ (showsFaxes() ? 'settings.dnd.hideFaxes' : 'settings.dnd.showFaxes') | translate }}
      </button>
    }
  `,
  styles: `
    .line-settings:not([hidden]) { display: grid; }
    .line-settings[hidden] { display: none; }
    summary { cursor: pointer; color: var(--accent); }
    .device { padding-top: var(--space-2); }
    ui-setting .input { width: min(15rem, 45vw); }
  `,
})
export class DndComponent {
  /** 0 for the user. */
  readonly personId = input(0);

  private readonly updates = inject(VoipSettingsUpdateService);
  protected readonly info = telephonyOf(this.personId);
  private readonly messages = dataEventToSignal(inject(CallControlSettingsService).callDeviceSettings);
  private readonly all = computed(() => this.info()?.routeSettings ?? []);
  private readonly page = inject(SettingsPage, { optional: true });
  /** Few people care who may disturb their fax. */
  protected readonly faxLines = computed(() => this.all().filter((line) => this.isFax(line)));
  protected readonly showsFaxes = signal(false);
  protected readonly lines = computed(() =>
    this.showsFaxes() ? this.all() : this.all().filter((line) => !this.isFax(line)),
  );
  /** The others are hidden, not gone, as the next word may be theirs. */
  protected readonly found = computed(() => {
    const found = this.lines().filter((line) => matchesLine(line, this.page?.searchTerm() ?? ''));
    // The word may stand in a heading, and then means all of them.
    return found.length ? found : this.lines();
  });
  protected readonly fixed = computed(() => !this.info()?.editProfilesAllowed);

  protected readonly dnd = this.bind(
    (state) => state.dnd,
    (dnd) => this.withMessage({ dnd }),
  );
  protected readonly knock = this.bind(
    (state) => !state.busyWhileTalking,
    (knock) => ({ knock }),
  );
  private readonly line = bindRequest<RouteDndUpdate>(
    computed(() => undefined),
    (update) => this.updates.setDnd(undefined, [update], undefined, this.personId()),
    { errorKey: 'profile.routing.table.dnd.failed' },
  );
  private readonly device = bindRequest<RouteDeviceDndUpdate>(
    computed(() => undefined),
    (update) => this.updates.setDnd(undefined, undefined, [update], this.personId()),
    { errorKey: 'profile.routing.table.dnd.failed' },
  );
  private readonly message = bindRequest<string>(
    computed(() => this.info()?.message ?? ''),
    (message) => this.change({ dnd: true, message }),
    { errorKey: 'profile.routing.table.dnd.failed' },
  );

  /** Who writes why they don't want to be disturbed, doesn't want to be. */
  protected announce(message: string): void {
    void this.message.set(message.trim());
  }

  protected changeLine(line: RouteSettings, change: DndChange): void {
    const dndUpdate = updateOf(line, this.withMessage(change));
    void this.line.set(RouteDndUpdate.of({ routeId: line.routeId, dndUpdate }));
  }

  protected changeDevice({ routeId }: RouteSettings, device: DeviceSettings, change: DndChange): void {
    const { deviceId } = device;
    const dndUpdate = updateOf(device, this.withMessage(change));
    void this.device.set(RouteDeviceDndUpdate.of({ routeId, deviceId, dndUpdate }));
  }

  /** Only worth a look when one of several phones is set otherwise, or could be. */
  protected devicesOf({ deviceSettings: settings = [], dnd, busyWhileTalking }: RouteSettings) {
    const differ = settings.some((one) => one.dnd !== dnd || one.busyWhileTalking !== busyWhileTalking);
    return settings.length > 1 ? { settings, differ } : undefined;
  }

  protected nameOf(deviceId: number): string {
    const { devices = [], groupDevices = [] } = this.info() ?? {};
    return [...devices, ...groupDevices].find(({ id }) => id === deviceId)?.name || String(deviceId);
  }

  private isFax({ deviceSettings = [] }: RouteSettings): boolean {
    const { devices = [], groupDevices = [] } = this.info() ?? {};
    const all = [...devices, ...groupDevices];
    return (
      deviceSettings.length > 0 &&
      deviceSettings.every(({ deviceId }) => all.find(({ id }) => id === deviceId) instanceof Fax)
    );
  }

  /** Each state has a message of its own. */
  private withMessage(change: DndChange): DndChange {
    if ('knock' in change) return change;
    // The user's own messages are not for others.
    if (this.personId()) return change;
    const { dndMessage, onlineMessage } = this.messages() ?? {};
    return { dnd: change.dnd, message: (change.dnd ? dndMessage : onlineMessage) ?? '' };
  }

  private bind(
    read: (state: DndState) => boolean,
    change: (on: boolean) => DndChange,
  ): SettingBinding<boolean> {
    const stored = computed(() => {
      const info = this.info();
      return info && read(info);
    });
    return bindRequest(stored, (on) => this.change(change(on)), {
      errorKey: 'profile.routing.table.dnd.failed',
    });
  }

  private async change(change: DndChange): Promise<void> {
    const info = this.info();
    if (info)
      await this.updates.setDnd(
        updateOf(info, change),
        updatesOfLines(this.all(), change),
        undefined,
        this.personId(),
      );
  }
}
