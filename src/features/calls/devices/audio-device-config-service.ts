import {
  publishActivateNewHeadset,
  publishAudioConfigUnavailable,
  publishNewHeadsetConnectedInfo,
} from '#features/notifications/shared/audio-notices';
import { DataEventDispatcher, type IDataEvent, type Remover } from '#foundation/contract/events';
import { getLogger } from '#foundation/contract/logging';
import { PromiseHelper } from '#foundation/contract/promises';
import type { HeadsetInfo, HeadsetIntegrationService, HeadsetWarning } from '#host/contract/headsets';
import type { AccessCheckerService } from '#ui/frame/contract/access-checker';
import type { NotificationService } from '#ui/frame/contract/notifications';
import type { SettingsStoreService } from '#ui/frame/contract/settings-store';
import {
  type AudioDeviceConfig,
  AudioDeviceConfigService,
  type ConfigWarning,
} from '../contract/audio-device-config';
import type { CallControlSettingsService } from '../contract/call-control-settings';
import type { CallControlService } from '../contract/calls';
import {
  type AudioSurroundings,
  audioConfigs,
  customAudioConfigs,
  getWarningForUnavailableDevice,
  headsetConfigId,
  selectedAudioConfig,
} from './audio-configs';
import { HeadsetWarnings } from './headset-warnings';

const log = getLogger('AudioDeviceConfigService');

/** How long a silent headset needs to be left alone. */
const graceMsecs = 500;

export interface ConfigSurroundings {
  readonly surroundings: AudioSurroundings;
  readonly store: SettingsStoreService;
  readonly settings: Pick<
    CallControlSettingsService,
    'updateSettings' | 'callControlSettings' | 'unavailableAudioDevices'
  >;
  readonly calls: Pick<CallControlService, 'currentWebRtcCall' | 'heldWebRtcCall'>;
  readonly notifications: Pick<
    NotificationService,
    'publishNotification' | 'publishWarn' | 'remove' | 'removeMatches'
  >;
  readonly openSettings: () => void;
  readonly features: Pick<AccessCheckerService, 'isEnabled'>;
  /** Absent where no headset can be driven. */
  readonly headsets?: Pick<HeadsetIntegrationService, 'headsetList' | 'headsetWarnings'>;
}

export class AudioDeviceConfigServiceImpl extends AudioDeviceConfigService {
  readonly configs = new DataEventDispatcher<readonly AudioDeviceConfig[]>();
  readonly selectedConfig = new DataEventDispatcher<AudioDeviceConfig | undefined>();
  readonly configWarnings = new DataEventDispatcher<ReadonlyMap<string, readonly ConfigWarning[]>>();
  readonly headsetWarningsWithoutConfig = new DataEventDispatcher<readonly HeadsetWarning[]>([]);
  readonly configsCustom;

  private readonly selectedId;
  private readonly warnings: HeadsetWarnings;
  private readonly removers: readonly Remover[];
  private headsets: readonly HeadsetInfo[] = [];
  private scanDone: boolean;
  /** What the user has selected is not there, and was told so. */
  private isMissing = false;

  constructor(private readonly around: ConfigSurroundings) {
    super();
    const { store, settings, headsets, notifications } = around;
    this.configsCustom = store.dataEvent(customAudioConfigs);
    this.selectedId = store.dataEvent(selectedAudioConfig);
    this.warnings = new HeadsetWarnings(notifications);
    this.scanDone = !headsets;
    const update = () => this.updateAudioDeviceConfigs();
    this.removers = [
      ...[this.configsCustom, this.selectedId, settings.unavailableAudioDevices].map((event) =>
        (event as IDataEvent<unknown>).on(update),
      ),
      ...(headsets
        ? [
            headsets.headsetList.on((list) => this.onHeadsetList(list.headsets, list.firstScanDone)),
            headsets.headsetWarnings.on((warnings) => {
              this.headsetWarningsWithoutConfig.triggerIfChanged(warnings);
              this.warnings.updateHeadsetWarningsWithoutProfile(warnings);
            }),
          ]
        : []),
    ];
  }

  async selectAudioConfig(configId: string): Promise<void> {
    await this.selectedId.set(configId);
  }

  selectAudioConfigFromHeadsetId(headsetId: string): Promise<void> {
    return this.selectAudioConfig(headsetConfigId(headsetId));
  }

  repairNoAudioHeadset(): void {
    if (!this.around.features.isEnabled('headsetNoAudioWorkaround')) return;
    log.reason('Repairing a silent headset', this.triggerNoAudioHeadsetWorkaround())();
  }

  destroy(): void {
    for (const remove of this.removers) remove();
    this.configsCustom.destroy();
    this.selectedId.destroy();
  }

  private onHeadsetList(headsets: readonly HeadsetInfo[], scanDone: boolean): void {
    const known = this.headsets;
    // Those that were there before us are no news.
    const added = this.scanDone
      ? headsets.find(({ headsetId }) => !known.some((headset) => headset.headsetId === headsetId))
      : undefined;
    this.headsets = headsets;
    this.scanDone = scanDone;
    this.warnings.updateHeadsetWarningsWithProfile(headsets);
    this.updateAudioDeviceConfigs();
    if (added) this.welcome(added);
  }

  /** In a call, nobody wants to be cut off because a headset was plugged in. */
  private welcome({ headsetId, label }: HeadsetInfo): void {
    const { calls, notifications } = this.around;
    const select = () =>
      log.reason('Selecting the headset', this.selectAudioConfigFromHeadsetId(headsetId))();
    const isInUse = this.selectedConfig.value?.headsetId === headsetId;
    if (!isInUse && (calls.currentWebRtcCall.value || calls.heldWebRtcCall.value)) {
      publishActivateNewHeadset(notifications, label, select);
      return;
    }
    publishNewHeadsetConnectedInfo(notifications, label);
    if (!isInUse) select();
  }

  private updateAudioDeviceConfigs(): void {
    const { notifications, openSettings, surroundings, settings } = this.around;
    if (!this.selectedId.triggered || !this.configsCustom.triggered) return;
    const configs = audioConfigs(surroundings, this.headsets, this.configsCustom.value);
    this.configs.triggerIfChanged(configs);

    const unavailable = settings.unavailableAudioDevices.value;
    const warnings = configs.map(
      (config) =>
        [config.configId, unavailable ? getWarningForUnavailableDevice(config, unavailable) : []] as const,
    );
    this.configWarnings.triggerIfChanged(new Map(warnings.filter(([, parts]) => parts.length)));

    const selected = configs.find(({ configId }) => configId === this.selectedId.value);
    // The headset may only not have been found yet.
    if (!selected && !this.scanDone) return;
    const { defaultConfigPrefix } = AudioDeviceConfigService;
    // Guests and phones have nothing to choose from.
    const isNews = !selected && !this.isMissing && configs.length > 0 && surroundings !== 'Guest';
    if (isNews) publishAudioConfigUnavailable(notifications, openSettings);
    this.isMissing = !selected;
    const inForce =
      selected ?? configs.find(({ configId }) => configId === defaultConfigPrefix) ?? configs[0];
    const { value: before } = this.selectedConfig;
    this.selectedConfig.triggerIfChanged(inForce);
    if (inForce && before !== this.selectedConfig.value) {
      log.reason('Taking the audio devices', this.setAudioDeviceFromConfig(inForce))();
    }
  }

  private async setAudioDeviceFromConfig({
    inputDeviceId,
    outputDeviceId,
  }: AudioDeviceConfig): Promise<void> {
    const { settings } = this.around;
    const { audioInputDeviceId = '', audioOutputDeviceId = '' } = settings.callControlSettings.value ?? {};
    if (audioInputDeviceId === inputDeviceId && audioOutputDeviceId === outputDeviceId) return;
    await settings.updateSettings({ audioInputDeviceId: inputDeviceId, audioOutputDeviceId: outputDeviceId });
  }

  private async triggerNoAudioHeadsetWorkaround(): Promise<void> {
    const standard = this.configs.value?.find(
      ({ configId }) => configId === AudioDeviceConfigService.defaultConfigPrefix,
    );
    if (!standard || !this.selectedConfig.value?.headsetId) return;
    log.w('The sound leaves the headset for a moment')();
    try {
      await this.setAudioDeviceFromConfig(standard);
      await PromiseHelper.delay(graceMsecs);
    } finally {
      // By now, the user may have selected something else.
      await this.setAudioDeviceFromConfig(this.selectedConfig.value);
    }
  }
}
