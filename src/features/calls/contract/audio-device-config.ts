import type { IDataEvent, ISettableDataEvent } from '#foundation/contract/events';
import { call, dataEvent, describeService, oneWay, settableDataEvent } from '#foundation/contract/messaging';
import type { HeadsetWarning } from '#host/contract/headsets';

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

/** An unplugged device of a configuration. */
export interface ConfigWarning {
  readonly deviceLabel: string;
  readonly key: string;
}

/** With which of their devices people hear and speak; one configuration for each headset comes by itself. */
export abstract class AudioDeviceConfigService {
  static readonly headsetConfigPrefix = 'headset_';
  static readonly customConfigPrefix = 'custom_';
  /** The configuration that is always there, unless the user has changed it. */
  static readonly defaultConfigPrefix = 'custom_-1';
  /** The only one of a guest. */
  static readonly guestConfigId = 'guest';

  abstract readonly configs: IDataEvent<readonly AudioDeviceConfig[]>;
  /** In the user's order. */
  abstract readonly configsCustom: ISettableDataEvent<readonly AudioDeviceConfig[]>;
  abstract readonly selectedConfig: IDataEvent<AudioDeviceConfig | undefined>;
  abstract readonly configWarnings: IDataEvent<ReadonlyMap<string, readonly ConfigWarning[]>>;
  abstract readonly headsetWarningsWithoutConfig: IDataEvent<readonly HeadsetWarning[]>;

  abstract selectAudioConfig(configId: string): Promise<void>;
  abstract selectAudioConfigFromHeadsetId(headsetId: string): Promise<void>;
  /** Some headsets stay silent when a call begins to ring, until the sound has been somewhere else. */
  abstract repairNoAudioHeadset(): void;
}

export const audioDeviceConfigDescription = describeService(AudioDeviceConfigService, 'audioDeviceConfig', {
  configs: dataEvent(),
  configsCustom: settableDataEvent(),
  selectedConfig: dataEvent(),
  configWarnings: dataEvent(),
  headsetWarningsWithoutConfig: dataEvent(),
  selectAudioConfig: call(),
  selectAudioConfigFromHeadsetId: call(),
  repairNoAudioHeadset: oneWay(),
});
