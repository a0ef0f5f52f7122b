/*
 * Offers headset, microphone, speaker and volume for calls and writes the choice back. Devices and
 * configurations arrive as signals, from which the option lists and current values are computed.
 * Picking a headset selects an existing configuration by its id. Picking a single microphone or
 * speaker goes through choose, which first stores a custom configuration and then selects it. The
 * volume takes neither way and goes straight to the call settings.
 */
import { Component, computed, inject, type Signal } from '@angular/core';
import { bindRequest, type SettingBinding } from '../../settings/shared/binding';
import { SettingChoiceComponent } from '../../settings/shared/setting-controls.component';
import { dataEventToSignal } from '../../shell/contract/signals';
import { sinkId } from '../../webrtc/contract/media';
import { MediaDeviceTestPopupComponent } from '../../webrtc/shared/device-test';
import { type AudioDeviceConfig, AudioDeviceConfigService } from '../contract/audio-device-config';
import { type AudioDevices, CallControlSettingsService } from '../contract/call-control-settings';
import { VolumeComponent } from './volume.component';

/**
 * Serves as the key both for reading the selected configuration and for building the change to it.
 */
type Part = 'inputDeviceId' | 'outputDeviceId';

/** With what the user hears and speaks in calls on this computer. */
@Component({
  selector: 'audio-devices-settings',
  imports: [MediaDeviceTestPopupComponent, SettingChoiceComponent, VolumeComponent],
  template: `
    @if (headsets().length) {
      <setting-choice [asList]="true" label="settings.audio.headset" [options]="headsets()" [binding]="headset" />
    }
    <setting-choice [asList]="true" label="settings.audio.microphone" [options]="microphones()" [binding]="microphone" />
    <setting-choice [asList]="true" label="settings.audio.speaker" [options]="speakers()" [binding]="speaker" />
    <volume-setting label="settings.audio.volume" [binding]="volume" />
    <media-device-test-popup [showLabels]="false" />
  `,
  styles: 'media-device-test-popup { display: block; padding-block: var(--space-3); }',
})
export class AudioDevicesComponent {
  /**
   * The two services have to stay above the signals, as field initialisers run from top to bottom
   * and the signals read the services' events at once.
   */
  private readonly settings = inject(CallControlSettingsService);
  private readonly configs = inject(AudioDeviceConfigService);
  private readonly devices = dataEventToSignal(this.settings.availableAudioDevices);
  private readonly inForce = dataEventToSignal(this.settings.callDeviceSettings);
  private readonly selected = dataEventToSignal(this.configs.selectedConfig);
  private readonly all = dataEventToSignal(this.configs.configs);

  protected readonly microphones = this.optionsOf('audioInputs');
  protected readonly speakers = this.optionsOf('audioOutputs');
  protected readonly microphone = this.bindPart('inputDeviceId');
  protected readonly speaker = this.bindPart('outputDeviceId');
  protected readonly volume = bindRequest(
    computed(() => this.inForce()?.audioOutputVolumePercent),
    (audioOutputVolumePercent) => this.settings.choose({ audioOutputVolumePercent }),
  );

  /** Each brings its own microphone and speaker; the last entry stands for what is chosen below. */
  protected readonly headsets = computed(() => {
    // Configurations without a headsetId aren't listed. Two headsets give three entries; none
    // gives an empty list, with which the template hides the whole choice.
    const found = (this.all() ?? []).filter(({ headsetId }) => headsetId);
    const options = found.map(({ configId, label }) => ({ value: configId, label }));
    const { defaultConfigId: value } = AudioDeviceConfigService;
    return options.length ? [...options, { value, labelKey: 'settings.audio.noHeadset' }] : [];
  });
  protected readonly headset = bindRequest(
    computed(() => this.selected()?.configId),
    (configId) => this.configs.selectAudioConfig(configId),
  );

  private optionsOf(
    kind: keyof AudioDevices,
  ): Signal<{ value: string; label?: string; labelKey?: string }[]> {
    // The empty value stands for the system's device, so devices flagged as default are left out
    // to avoid offering the same thing twice. Before the devices are known, this first entry is
    // the only one.
    return computed(() => [
      { value: '', labelKey: 'settings.audio.systemDevice' },
      ...(this.devices()?.[kind] ?? [])
        .filter((device) => !device.defaultDevice)
        .map((device) => ({ value: sinkId(device), label: device.label })),
    ]);
  }

  /**
   * The computed key makes a change with just one side, so choose takes the other side from the
   * selected configuration.
   */
  private bindPart(part: Part): SettingBinding<string> {
    const value = computed(() => this.selected()?.[part]);
    return bindRequest(value, (deviceId) => this.choose({ [part]: deviceId }));
  }

  /** A headset's own pair stays as it is; other choices are the user's own configuration. */
  private async choose(change: Partial<AudioDeviceConfig>): Promise<void> {
    const { defaultConfigId } = AudioDeviceConfigService;
    const before = this.selected();
    // Say a configuration that isn't custom is selected with microphone 'a' and speaker 'b', and
    // the user picks microphone 'c'. The default configuration then gets 'c' and 'b', and the
    // selected one isn't touched. If a custom one is selected, it is changed itself and keeps its
    // id and label.
    const configId = before?.custom ? before.configId : defaultConfigId;
    const { inputDeviceId = '', outputDeviceId = '' } = before ?? {};
    const label = before?.custom ? before.label : '';
    // The change is spread last so that it overrides the values carried over from before.
    const config = { configId, custom: true, label, inputDeviceId, outputDeviceId, ...change };
    const { configsCustom } = this.configs;
    const known = configsCustom.value ?? [];
    const isKnown = known.some((one) => one.configId === configId);
    // An existing entry is replaced at its position, which keeps the order of the list; an unknown
    // one is appended. The array is built anew in both cases, not altered in place.
    await configsCustom.set(
      isKnown ? known.map((one) => (one.configId === configId ? config : one)) : [...known, config],
    );
    // Comes after the awaited save, so that the id already exists when it is selected. If the save
    // fails, the selection stays as it was.
    await this.configs.selectAudioConfig(configId);
  }
}
