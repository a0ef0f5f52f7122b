import { Component, computed, inject } from '@angular/core';
import { bindRequest } from '#features/settings/shared/binding';
import { SettingChoiceComponent } from '#features/settings/shared/setting-controls.component';
import { getSinkId } from '#features/webrtc/contract/media';
import { dataEventToSignal } from '#ui/frame/contract/signals';
import { CallControlSettingsService } from '../contract/call-control-settings';
import { AudioNotificationSettingsService } from '../contract/sound-settings';
import { deviceOptions } from './device-options';

/** From which speaker things are heard that are no call: somebody with a headset on the desk wants to hear it ring. */
@Component({
  selector: 'notification-output-device',
  imports: [SettingChoiceComponent],
  template: `
    <setting-choice [asList]="true" label="settings.output.sounds" missing="settings.device.unplugged" hint="settings.output.sounds.hint" [options]="speakers()" [binding]="speaker" />
    <setting-choice label="settings.output.voice" [options]="voiceOptions" [binding]="voice" />
  `,
})
export class NotificationOutputDeviceComponent {
  private readonly settings = inject(AudioNotificationSettingsService);
  private readonly chosen = dataEventToSignal(this.settings.audioNotificationSettings);
  private readonly devices = dataEventToSignal(inject(CallControlSettingsService).availableAudioDevices);

  protected readonly speakers = computed(() => deviceOptions(this.devices()?.audioOutputs));
  protected readonly speaker = bindRequest<string>(
    computed(() => this.chosen()?.audioNotificationOutputDeviceId ?? ''),
    (id) =>
      this.settings.store({
        audioNotificationOutputDeviceId: id,
        audioNotificationOutputDeviceLabel: this.devices()?.audioOutputs.find(
          (device) => getSinkId(device) === id,
        )?.label,
      }),
  );
  protected readonly voiceOptions = (['Call', 'Notification'] as const).map((value) => ({
    value,
    labelKey: `settings.output.voice.${value}`,
  }));
  protected readonly voice = bindRequest(
    computed(() => this.chosen()?.voiceBoxOutputDeviceType),
    (voiceBoxOutputDeviceType) => this.settings.store({ voiceBoxOutputDeviceType }),
  );
}
