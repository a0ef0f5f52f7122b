import { Component, inject } from '@angular/core';
import { AudioDeviceConfigService } from '#features/calls/contract/audio-device-config';
import { getLogger } from '#foundation/contract/logging';
import { DesktopShellFlags } from '#foundation/platform/shell';
import { HeadsetIntegrationService } from '#host/contract/headsets';
import { dataEventToSignal } from '#ui/frame/contract/signals';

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

/** The number that all makers use for this service. */
const deviceInformation = 0x180a;

interface BluetoothAccess {
  requestDevice(options: object): Promise<{ readonly gatt?: BluetoothServer }>;
}
interface BluetoothServer {
  connect(): Promise<BluetoothServer>;
  getPrimaryService(service: number): Promise<{ getCharacteristics(): Promise<BluetoothCharacteristic[]> }>;
}
interface BluetoothCharacteristic {
  readonly uuid: string;
  startNotifications(): Promise<unknown>;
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
        @if (!desktop) { <button class="btn btn-s" type="button" (click)="testBtDevices()">test BT devices</button> }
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
  protected readonly desktop = DesktopShellFlags.desktopHost;
  protected readonly hid = (navigator as { readonly hid?: HidAccess }).hid;
  protected readonly json = (value: unknown) => JSON.stringify(value, undefined, 1);

  protected tell(command: (typeof commands)[number], value: boolean): void {
    this.service[command](value).then(
      (done) => log.i(`${command} ${value}: ${done}`)(),
      (error) => log.reason(command, error)(),
    );
  }

  /** Reads what any Bluetooth device says about itself. */
  protected async testBtDevices(): Promise<void> {
    const { bluetooth } = navigator as { readonly bluetooth?: BluetoothAccess };
    if (!bluetooth) {
      log.w('BT not supported on navigator!!!')();
      return;
    }
    try {
      log.w('Requesting any Bluetooth Device...')();
      const options = { acceptAllDevices: true, optionalServices: ['battery_service', deviceInformation] };
      const device = await bluetooth.requestDevice(options);
      log.w('Connecting to GATT Server...')();
      const server = await device.gatt?.connect();
      log.w('Getting Device Information Service...')();
      const service = await server?.getPrimaryService(deviceInformation);
      log.w('Getting Device Information Characteristics...')();
      for (const characteristic of (await service?.getCharacteristics()) ?? []) {
        log.w(`characteristic ${JSON.stringify(characteristic)}`)();
        log.d(`characteristic uuid ${characteristic.uuid}`)();
        await characteristic.startNotifications();
      }
    } catch (error) {
      log.w('Error on getting BT device Gatt information! ', error)();
    }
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
