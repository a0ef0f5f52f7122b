import { Component, computed, inject } from '@angular/core';
import { streamsOfPhone } from '#features/phone-shell/contract/streams';
import { bindRequest } from '#features/settings/shared/binding';
import { MediaAccessComponent } from '#features/settings/shared/media-access.component';
import { SettingChoiceComponent } from '#features/settings/shared/setting-controls.component';
import { getSinkId, type VideoFilter } from '#features/webrtc/contract/media';
import { MediaDeviceTestPopupComponent } from '#features/webrtc/shared/device-test';
import { EqualityHelper } from '#foundation/contract/equality';
import { dataEventToSignal } from '#ui/frame/contract/signals';
import { CallControlSettingsService } from '../contract/call-control-settings';
import { deviceOptions } from './device-options';

const backgrounds: readonly { readonly name: string; readonly filter?: VideoFilter }[] = [
  { name: 'none' },
  { name: 'soft', filter: { type: 'blur', value: 6 } },
  { name: 'blurred', filter: { type: 'blur', value: 12 } },
  { name: 'wall', filter: { type: 'virtualBG', value: 0 } },
  { name: 'window', filter: { type: 'virtualBG', value: 1 } },
  { name: 'shelf', filter: { type: 'virtualBG', value: 2 } },
];

/** What others see the user with. */
@Component({
  selector: 'manage-video-device',
  imports: [MediaAccessComponent, MediaDeviceTestPopupComponent, SettingChoiceComponent],
  template: `
    <setting-choice [asList]="true" label="settings.camera" missing="settings.device.unplugged" [options]="cameras()" [binding]="camera" />
    <media-access kind="Video" />
    <media-access kind="Screen" />
    @if (!inPhone) {
      <setting-choice
        [asList]="true"
        label="settings.camera.background"
        hint="settings.camera.background.hint"
        [options]="backgrounds"
        [binding]="background"
      />
    }
    <media-device-test-popup mode="camera" [showLabels]="false" />
  `,
  styles: 'media-device-test-popup { display: block; padding-block: var(--space-3); }',
})
export class ManageVideoDeviceComponent {
  private readonly settings = inject(CallControlSettingsService);
  private readonly inForce = dataEventToSignal(this.settings.callDeviceSettings);
  private readonly available = dataEventToSignal(this.settings.availableCallDeviceSettings);

  protected readonly cameras = computed(() => deviceOptions(this.available()?.userMediaDevices?.videoInputs));
  protected readonly inPhone = streamsOfPhone;
  protected readonly backgrounds = backgrounds.map(({ name }) => ({
    value: name,
    labelKey: `settings.camera.background.${name}`,
  }));
  protected readonly background = bindRequest<string>(
    computed(() => {
      const filter = this.inForce()?.videoFilter;
      return backgrounds.find((one) => EqualityHelper.equals(one.filter, filter))?.name;
    }),
    (name) =>
      this.settings.updateSettings({ videoFilter: backgrounds.find((one) => one.name === name)?.filter }),
  );
  protected readonly camera = bindRequest(
    computed(() => getSinkId(this.inForce()?.videoInputDevice)),
    (videoInputDeviceId) => this.settings.updateSettings({ videoInputDeviceId }),
  );
}
