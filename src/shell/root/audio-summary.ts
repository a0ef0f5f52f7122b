import type {
  AudioDeviceConfig,
  AudioDeviceConfigService,
} from '#features/calls/contract/audio-device-config';
import type { CallControlSettingsService } from '#features/calls/contract/call-control-settings';
import type { AudioNotificationSettingsService } from '#features/calls/contract/sound-settings';

export interface AudioSources {
  readonly configs: Pick<AudioDeviceConfigService, 'configs' | 'selectedConfig'>;
  readonly calls: Pick<CallControlSettingsService, 'availableAudioDevices' | 'availableCallDeviceSettings'>;
  readonly sounds: Pick<AudioNotificationSettingsService, 'audioNotificationSettings'>;
}

/** With what the user hears and speaks, for whoever has to find out why there is no sound. */
export function summarizeAudio({ configs, calls, sounds }: AudioSources) {
  const { audioInputs = [], audioOutputs = [] } =
    calls.availableCallDeviceSettings.value?.userMediaDevices ?? {};
  const devices = [...audioInputs, ...audioOutputs];
  const deviceText = (id = '') => {
    const label = id ? (devices.find(({ deviceId }) => deviceId === id)?.label ?? '') : 'default';
    return `${label} (${id || 'no device id'})`;
  };
  const configEntry = (config: AudioDeviceConfig) => ({
    id: config.configId,
    label: labelOf(config),
    inputDevice: deviceText(config.inputDeviceId),
    outputDevice: deviceText(config.outputDeviceId),
    headsetId: config.headsetId,
  });

  const selected = configs.selectedConfig.value;
  const others = configs.configs.value?.filter(({ configId }) => configId !== selected?.configId) ?? [];
  const available = calls.availableAudioDevices.value;
  const { audioNotificationOutputDeviceId: notificationDevice, voiceBoxOutputDeviceType } =
    sounds.audioNotificationSettings.value ?? {};
  const voiceBoxDevice =
    voiceBoxOutputDeviceType === 'Notification' ? notificationDevice : selected?.outputDeviceId;
  return {
    currentAudioConfig: selected && configEntry(selected),
    otherAudioConfigs: others.map(configEntry),
    availableInputDevices: available?.audioInputs.map(({ deviceId }) => deviceText(deviceId)) ?? [],
    availableOutputDevices: available?.audioOutputs.map(({ deviceId }) => deviceText(deviceId)) ?? [],
    notificationOutputDevice: deviceText(notificationDevice),
    voiceboxOutputDevice: deviceText(voiceBoxDevice),
  };
}

function labelOf({ custom, label, extendedLabel }: AudioDeviceConfig): string {
  const name = [custom ? 'Custom' : 'Headset', label.trim()].filter(Boolean).join(' ');
  return [name, extendedLabel?.trim()].filter(Boolean).join(' / ');
}
