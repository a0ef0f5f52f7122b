import type { StoredSettingInfo } from '../../settings/contract/settings-store';

/** A microphone and a speaker that belong together. */
export interface AudioDeviceConfig {
  readonly configId: string;
  readonly label: string;
  readonly extendedLabel?: string;
  /** Made by the user. */
  readonly custom: boolean;
  readonly headsetId?: string;

  // Empty for the system's default device.
  readonly inputDeviceId: string;
  readonly outputDeviceId: string;
  /** Keys of texts about a headset that does not work as it should. */
  readonly warnings?: readonly string[];
}

export const customAudioConfigs: StoredSettingInfo<readonly AudioDeviceConfig[]> = {
  key: 'AudioDeviceConfigService.CustomConfigs',
  storeLocation: 'Local',
  defaultValue: [],
};
