import { Component, inject } from '@angular/core';
import { getLogger } from '../../../foundation/contract/logging';
import { HeadsetIntegrationService } from '../../../host/contract/headsets';
import { AudioDeviceConfigService } from '../../calls/contract/audio-device-config';
import { dataEventToSignal } from '../../shell/contract/signals';

const log = getLogger('HeadsetProbe');
const commands = ['callOpen', 'listenForOffhook', 'ringing', 'setMute', 'setLocalHold'] as const;
/** A maker whose headsets have no library. */
const snom = { vendorId: 0x251c };

interface HidAccess {
  requestDevice(options: { filters: readonly object[] }): Promise<readonly HidDevice[]>;
  getDevices(): Promise<readonly HidDevice[]>;
}
interface HidDevice {
  readonly productName: string;
  readonly opened: boolean;
  open(): Promise<void>;
  close(): Promise<void>;
}

/** For developers with a headset on the desk: tells it what calls would, and shows what it answers. */
@Component({
  selector: 'headset-probe',
  template: `
    <details>
      <summary>Headset probe</summary>
      <pre>{{ json(selected()) }}</pre>
      @for (state of states(); track state.headsetId) { <pre>{{ json(state) }}</pre> }
      <div class="line">
        @for (command of commands; track command) {
          @for (value of [true, false]; track value) {
            <button class="btn btn-s" type="button" (click)="tell(command, value)">{{ command }}={{ value }}</button>
          }
        }
        @if (hid) { <button class="btn btn-s" type="button" (click)="testHidDevices(hid)">test HID devices</button> }
      </div>
    </details>
  `,
  styles: '.line { flex-wrap: wrap; } summary { cursor: pointer; padding-block: var(--space-2); }',
})
export class HeadsetProbeComponent {
  private readonly service = inject(HeadsetIntegrationService);
  protected readonly states = dataEventToSignal(this.service.headsetStates);
  protected readonly selected = dataEventToSignal(inject(AudioDeviceConfigService).selectedConfig);
  protected readonly commands = commands;
  protected readonly hid = (navigator as { readonly hid?: HidAccess }).hid;
  protected readonly json = (value: unknown) => JSON.stringify(value, undefined, 1);

  protected tell(command: (typeof commands)[number], value: boolean): void {
    this.service[command](value).then(
      (done) => log.i(`${command} ${value}: ${done}`)(),
      (error) => log.reason(command, error)(),
    );
  }

  protected async testHidDevices(hid: HidAccess): Promise<void> {
    try {
      const chosen = await hid.requestDevice({ filters: [snom] });
      for (const device of new Set([...chosen, ...(await hid.getDevices())])) {
        if (!device.opened) await device.open();
        log.w(`Device connected: ${device.productName}`)();
        await device.close();
      }
    } catch (error) {
      log.w('error on hid device', error)();
    }
  }
}
