import type { HeadsetInfo } from '#host/contract/headsets';
import type { StoredSettingInfo } from '#ui/frame/contract/settings-store';
import {
  type AudioDeviceConfig,
  AudioDeviceConfigService,
  type ConfigWarning,
} from '../contract/audio-device-config';
import type { AudioDevices } from '../contract/call-control-settings';

export const customAudioConfigs: StoredSettingInfo<readonly AudioDeviceConfig[]> = {
  key: 'AudioDeviceConfigService.CustomConfigs',
  storeLocation: 'Local',
  defaultValue: [],
};

export const selectedAudioConfig: StoredSettingInfo<string> = {
  key: 'AudioDeviceConfigService.SelectedConfig',
  storeLocation: 'Local',
  defaultValue: AudioDeviceConfigService.defaultConfigPrefix,
};

const standardDevices = { label: '', custom: false, inputDeviceId: '', outputDeviceId: '' };
const guestConfig: AudioDeviceConfig = {
  ...standardDevices,
  configId: AudioDeviceConfigService.guestConfigId,
};
const defaultConfig: AudioDeviceConfig = {
  ...standardDevices,
  configId: AudioDeviceConfigService.defaultConfigPrefix,
};

export const headsetConfigId = (headsetId: string) =>
  AudioDeviceConfigService.headsetConfigPrefix + headsetId;

function headsetConfig(headset: HeadsetInfo): AudioDeviceConfig {
  const { headsetId, label, extendedLabel, warnings } = headset;
  return {
    configId: headsetConfigId(headsetId),
    custom: false,
    headsetId,
    label,
    extendedLabel,
    warnings,
    inputDeviceId: headset.audioInputDeviceId,
    outputDeviceId: headset.audioOutputDeviceId,
  };
}

/** Guests have one configuration, and in the shells of phones the system decides. */
export type AudioSurroundings = 'Guest' | 'PhoneShell' | 'Usual';

export function audioConfigs(
  surroundings: AudioSurroundings,
  headsets: readonly HeadsetInfo[],
  custom: readonly AudioDeviceConfig[],
): readonly AudioDeviceConfig[] {
  const isGuests = ({ configId }: AudioDeviceConfig) => configId === guestConfig.configId;
  if (surroundings === 'Guest') return [custom.find(isGuests) ?? guestConfig];
  if (surroundings === 'PhoneShell') return [];
  const configs = [...headsets.map(headsetConfig), ...custom.filter((config) => !isGuests(config))];
  const hasDefault = configs.some(({ configId }) => configId === defaultConfig.configId);
  return hasDefault ? configs : [...configs, defaultConfig];
}

/** What a configuration lacks. Microphone and speaker of one device are one line. */
export function getWarningForUnavailableDevice(
  config: AudioDeviceConfig,
  unavailable: AudioDevices,
): readonly ConfigWarning[] {
  const label = (direction: keyof AudioDevices, wanted: string) =>
    unavailable[direction].find(({ deviceId }) => deviceId === wanted)?.label;
  const input = label('audioInputs', config.inputDeviceId);
  const output = label('audioOutputs', config.outputDeviceId);
  const missing = (deviceLabel: string | undefined, key: string) =>
    deviceLabel === undefined ? [] : [{ deviceLabel, key }];
  if (input === output) return missing(input, 'app.myAccount.inOutDevice.disconnected');
  return [
    ...missing(input, 'app.myAccount.inDevice.disconnected'),
    ...missing(output, 'app.myAccount.outDevice.disconnected'),
  ];
}
