import { Component, computed, inject } from '@angular/core';
import {
  CallControlSettingsService,
  type PersistedCallControlSettings,
} from '#features/calls/contract/call-control-settings';
import { OneClickCallService } from '#features/calls/contract/call-initiation';
import { DialTargetDisplayHelper, deviceTypeIcons } from '#features/calls/shared/dial-target';
import { EntityDisplayService } from '#ui/frame/contract/entity-display';
import { dataEventToSignal } from '#ui/frame/contract/signals';
import { SettingDurationComponent } from '../setting-duration.component';
import { bindRequest } from '../shared/binding';
import { bindCallDevice } from '../shared/call-device';
import { SettingChoiceComponent, SettingSwitchComponent } from '../shared/setting-controls.component';
import { SettingTextComponent } from '../shared/setting-text.component';

type DeviceId = 'sipPhoneId' | 'bridgeDeviceId' | 'sipClientId' | 'webRtcSelectedSipPhoneId';

/** With which device the user calls, and how quickly. */
@Component({
  selector: 'dialling-settings',
  imports: [SettingChoiceComponent, SettingDurationComponent, SettingSwitchComponent, SettingTextComponent],
  template: `
    @if (types().length > 1) {
      <setting-choice label="settings.dialWith" hint="settings.dialWith.hint" [options]="types()" [binding]="type" />
    }
    @if (devices().length > 1) {
      <setting-choice label="settings.dialWith.device" [options]="devices()" [binding]="device" />
    }
    @if (type.value() === 'External') {
      <setting-text
        label="settings.dialWith.number"
        hint="settings.dialWith.number.hint"
        type="tel"
        placeholder="profile.target.number"
        [binding]="externalNumber"
      />
    }
    <setting-switch label="settings.oneClick" hint="settings.oneClick.hint" [binding]="oneClick" />
    @if (oneClick.value()) {
      <setting-duration label="settings.oneClick.wait" [min]="0" [binding]="wait" />
    }
  `,
})
export class DiallingComponent {
  private readonly settings = inject(CallControlSettingsService);
  private readonly displays = inject(EntityDisplayService);
  private readonly available = dataEventToSignal(this.settings.availableCallDeviceSettings);
  private readonly chosen = dataEventToSignal(this.settings.callDeviceSettings);

  protected readonly types = computed(() =>
    (this.available()?.deviceTypes ?? []).map((value) => ({
      value,
      labelKey: `settings.device.${value}`,
      icon: deviceTypeIcons[value],
    })),
  );
  private readonly callDevice = bindCallDevice();
  protected readonly type = this.callDevice.type;
  protected readonly externalNumber = this.callDevice.externalNumber;

  /** Those of the chosen kind. */
  private readonly kind = computed(() => {
    const [chosen, available] = [this.chosen(), this.available()];
    const kinds = {
      Phone: ['sipPhoneId', available?.sipPhones, chosen?.sipPhone],
      Mobile: ['bridgeDeviceId', available?.bridgeDevices, chosen?.bridgeDevice],
      SipClient: ['sipClientId', available?.sipClients, chosen?.sipClient],
      WebRTC: ['webRtcSelectedSipPhoneId', available?.webRtcSipPhones, chosen?.webRtcSelectedPhone],
    } as const;
    const type = this.type.value();
    if (!type || type === 'External') return undefined;
    const [field, all = [], device] = kinds[type];
    return { field: field as DeviceId, all, device };
  });
  protected readonly devices = computed(() =>
    (this.kind()?.all ?? []).map(({ id, name }) => ({
      value: id,
      label: name || String(id),
      icon: DialTargetDisplayHelper.getDeviceIconCss(
        this.displays,
        id,
        deviceTypeIcons[this.type.value() ?? 'Phone'],
      ),
    })),
  );
  protected readonly device = bindRequest<number>(
    computed(() => this.kind()?.device?.id),
    (id) => this.choose(this.kind()?.field, id),
  );

  private readonly calls = inject(OneClickCallService);
  protected readonly oneClick = bindRequest<boolean>(dataEventToSignal(this.calls.oneClickCall), (on) =>
    this.calls.oneClickCallSetting.set(on),
  );
  protected readonly wait = bindRequest<number>(dataEventToSignal(this.calls.oneClickCallWaitMs), (msecs) =>
    this.calls.oneClickCallWaitMs.set(msecs),
  );

  private async choose(field: DeviceId | undefined, id: number): Promise<void> {
    if (field) await this.settings.updateSettings({ [field]: id } satisfies PersistedCallControlSettings);
  }
}
