import { Component, computed, inject, input } from '@angular/core';
import type { UserAuthenticatedDeviceRow } from '#api/messages/user-security';
import { secondsTick } from '#features/call-screens/shared/seconds-tick';
import { VoipSettingsInfoService } from '#features/settings/contract/voip-settings';
import type { TableCell } from '#ui/forms/contract/entity-screen';
import { dataEventToSignal } from '#ui/frame/contract/signals';
import { TranslatePipe } from '#ui/widgets/translate';

/** Devices say that they are there at least this often. */
const onlineFor = 2 * 60_000;

const icons = [
  [/web|browser|v2 login/, 'icon-globe'],
  [/ios|android|mobile|phone/, 'icon-mobile'],
  [/desktop|app|windows|mac|linux/, 'icon-laptop'],
] as const;

/** Something that somebody has logged in with, and whether it is there right now. */
@Component({
  selector: 'device-cell',
  imports: [TranslatePipe],
  host: { class: 'line' },
  template: `
    <i [class]="'icon ' + icon()" [class.online]="online()" aria-hidden="true"></i>
    <span class="cut">{{ name() || ('settings.devices.unknown' | translate) }}</span>
    @if (row().currentDevice) { <small class="muted">{{ 'settings.devices.current' | translate }}</small> }
    @else if (online()) { <small class="muted">{{ 'generic.online' | translate }}</small> }
  `,
  styles: '.online { color: var(--success); }',
})
export class DeviceCellComponent implements TableCell<UserAuthenticatedDeviceRow> {
  readonly row = input.required<UserAuthenticatedDeviceRow>();
  readonly value = input<unknown>();

  private readonly now = secondsTick();
  private readonly clockDelta = dataEventToSignal(inject(VoipSettingsInfoService).serverClockDelta);
  private readonly device = computed(() => this.row().userAuthenticatedDevice);
  protected readonly name = computed(
    () => this.device()?.lastLoginClientInfo || this.device()?.lastLoginDeviceType,
  );
  protected readonly online = computed(() => {
    const serverNow = this.now() - (this.clockDelta() ?? 0);
    return serverNow - (this.device()?.lastOnlineAt?.getTime() ?? 0) < onlineFor;
  });
  protected readonly icon = computed(() => {
    const { lastLoginDeviceType = '', lastLoginExecutedOn = '' } = this.device() ?? {};
    const words = `${lastLoginDeviceType} ${lastLoginExecutedOn}`.toLowerCase();
    return icons.find(([known]) => known.test(words))?.[1] ?? 'icon-device';
  });
}
