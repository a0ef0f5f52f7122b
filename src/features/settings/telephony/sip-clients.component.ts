import { Component, computed, inject, input } from '@angular/core';
import { SipClient } from '#api/messages/devices';
import { dataEventToSignal } from '#ui/frame/contract/signals';
import { VoipSettingsInfoService } from '../contract/voip-settings';
import { VoipSettingsUpdateService } from '../contract/voip-settings-update';
import { bindRequest } from '../shared/binding';
import { SettingSwitchComponent } from '../shared/setting-controls.component';

@Component({
  selector: 'sip-client',
  imports: [SettingSwitchComponent],
  host: { class: 'settings' },
  template: `
    <setting-switch
      [text]="device().name || device().id.toString()"
      [note]="status()?.message"
      [binding]="online"
      [disabled]="!status()?.allowChange"
    />
  `,
})
class SipClientComponent {
  readonly device = input.required<SipClient>();
  private readonly updates = inject(VoipSettingsUpdateService);
  private readonly info = dataEventToSignal(inject(VoipSettingsInfoService).voipSettingsInfo);
  protected readonly status = computed(() =>
    this.info()?.sipClientOnlineStatuses?.find(({ deviceId }) => deviceId === this.device().id),
  );
  protected readonly online = bindRequest<boolean>(
    computed(() => this.status()?.online),
    (online) => this.updates.updateSipClient(this.device().id, online),
    { errorKey: 'settings.device.failed' },
  );
}

/** The user's numbers at other providers, as far as this server answers them. */
@Component({
  selector: 'sip-clients-settings',
  imports: [SipClientComponent],
  template: '@for (device of devices(); track device.id) { <sip-client [device]="device" /> }',
})
export class SipClientsComponent {
  private readonly info = dataEventToSignal(inject(VoipSettingsInfoService).voipSettingsInfo);
  protected readonly devices = computed(() =>
    (this.info()?.devices ?? []).filter((device) => device instanceof SipClient),
  );
}
