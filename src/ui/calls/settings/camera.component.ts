/*
 * Offers the cameras of this computer and requests the chosen one from the call settings, beside
 * the controls for video and screen access and a camera test. The option list and the current
 * choice come from two separate events, so the list can change while the choice stays.
 */
import { Component, computed, inject } from '@angular/core';
import { bindRequest } from '../../settings/shared/binding';
import { MediaAccessComponent } from '../../settings/shared/media-access.component';
import { SettingChoiceComponent } from '../../settings/shared/setting-controls.component';
import { dataEventToSignal } from '../../shell/contract/signals';
import { sinkId } from '../../webrtc/contract/media';
import { MediaDeviceTestPopupComponent } from '../../webrtc/shared/device-test';
import { CallControlSettingsService } from '../contract/call-control-settings';

/** What others see the user with. */
@Component({
  selector: 'camera-settings',
  imports: [MediaAccessComponent, MediaDeviceTestPopupComponent, SettingChoiceComponent],
  template: `
    <setting-choice [asList]="true" label="settings.camera" [options]="cameras()" [binding]="camera" />
    <media-access kind="Video" />
    <media-access kind="Screen" />
    <media-device-test-popup mode="camera" [showLabels]="false" />
  `,
  styles: 'media-device-test-popup { display: block; padding-block: var(--space-3); }',
})
export class CameraComponent {
  private readonly settings = inject(CallControlSettingsService);
  private readonly inForce = dataEventToSignal(this.settings.callDeviceSettings);
  private readonly available = dataEventToSignal(this.settings.availableCallDeviceSettings);

  /**
   * The empty value stands for the system's device, and devices flagged as default are dropped
   * because that entry covers them. Without a device list it is the only option.
   */
  protected readonly cameras = computed(() => [
    { value: '', labelKey: 'settings.audio.systemDevice' },
    ...(this.available()?.userMediaDevices?.videoInputs ?? [])
      .filter((device) => !device.defaultDevice)
      .map((device) => ({ value: sinkId(device), label: device.label })),
  ]);
  /**
   * The current device goes through the same sinkId as the options, so that its value can be
   * matched with one of them. What is sent back is that id, not the device object.
   */
  protected readonly camera = bindRequest(
    computed(() => sinkId(this.inForce()?.videoInputDevice)),
    (videoInputDeviceId) => this.settings.choose({ videoInputDeviceId }),
  );
}
