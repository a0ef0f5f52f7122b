import { Component, computed, inject, input } from '@angular/core';
import { BridgeDevice } from '#api/messages/devices';
import { dataEventToSignal } from '#ui/frame/contract/signals';
import { VoipSettingsInfoService } from '../contract/voip-settings';
import { VoipSettingsUpdateService } from '../contract/voip-settings-update';
import { bindRequest } from '../shared/binding';
import { SettingTextComponent } from '../shared/setting-text.component';

@Component({
  selector: 'parallel-device',
  imports: [SettingTextComponent],
  host: { class: 'settings' },
  template: `
    <setting-text
      confirms
      type="tel"
      placeholder="profile.target.number"
      [text]="device().name || device().id.toString()"
      [binding]="number"
    />
  `,
})
class ParallelDeviceComponent {
  readonly device = input.required<BridgeDevice>();
  private readonly updates = inject(VoipSettingsUpdateService);
  protected readonly number = bindRequest<string>(
    computed(() => this.device().targetNumber ?? ''),
    (number) => this.updates.updateBridgeDevice(this.device().id, number),
    { errorKey: 'settings.device.failed' },
  );
}

/** Phones outside that ring together with the user's own. */
@Component({
  selector: 'parallel-devices-settings',
  imports: [ParallelDeviceComponent],
  template: '@for (device of devices(); track device.id) { <parallel-device [device]="device" /> }',
})
export class ParallelDevicesComponent {
  private readonly info = dataEventToSignal(inject(VoipSettingsInfoService).voipSettingsInfo);
  protected readonly devices = computed(() =>
    (this.info()?.devices ?? []).filter((device) => device instanceof BridgeDevice),
  );
}
