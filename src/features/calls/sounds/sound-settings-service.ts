import type { LoginService } from '#api/contract/login';
import { DataEventDispatcher, type IDataEvent, type Remover } from '#foundation/contract/events';
import { environment } from '#foundation/environment';
import type { ExternalAppConfig } from '#host/contract/external-app-config';
import type {
  SettingsStoreService,
  StoredSetting,
  StoredSettingInfo,
} from '#ui/frame/contract/settings-store';
import {
  type AudioNotificationSettings,
  AudioNotificationSettingsService,
  type DeviceSoundSettings,
  defaultSounds,
  type RingtonesById,
  type SharedSoundSettings,
} from '../contract/sound-settings';
import { mapAddresses, repairAddress, toThisServer } from './sound-addresses';

// Only what the user has changed, so that later versions may sound better by themselves.
const onDevice: StoredSettingInfo<Partial<DeviceSoundSettings>> = {
  key: 'AudioNotificationSettings.local',
  storeLocation: 'Local',
  defaultValue: {},
};
const onServer: StoredSettingInfo<Partial<SharedSoundSettings>> = {
  key: 'AudioNotificationSettings.server',
  storeLocation: 'Server',
  defaultValue: {},
};

const shared: readonly (keyof SharedSoundSettings)[] = [
  'internalCallFile',
  'internalCallVolumePercent',
  'routeRingtoneSettings',
  'contactRingtoneSettings',
];

interface Surroundings {
  readonly store: Pick<SettingsStoreService, 'dataEvent'>;
  readonly login: Pick<LoginService, 'baseUrl'>;
  /** What administrators have settled for this computer; absent in browsers. */
  readonly externalConfig?: IDataEvent<ExternalAppConfig>;
}

type Ringtones = 'contactRingtoneSettings' | 'routeRingtoneSettings';

export class AudioNotificationSettingsServiceImpl extends AudioNotificationSettingsService {
  private readonly settings = new DataEventDispatcher<AudioNotificationSettings>(defaultSounds);
  readonly audioNotificationSettings = this.settings.expose();
  private readonly device: StoredSetting<Partial<DeviceSoundSettings>>;
  private readonly server: StoredSetting<Partial<SharedSoundSettings>>;
  private readonly removers: readonly (Remover | undefined)[];

  constructor(private readonly around: Surroundings) {
    super();
    this.device = around.store.dataEvent(onDevice);
    this.server = around.store.dataEvent(onServer);
    const update = () => this.update();
    this.removers = [this.device.on(update), this.server.on(update), around.externalConfig?.on(update)];
  }

  async store(changes: Partial<AudioNotificationSettings>): Promise<void> {
    const { true: forServer = [], false: forDevice = [] } = Object.groupBy(
      Object.entries(changes),
      ([name]) => String(shared.includes(name as keyof SharedSoundSettings)),
    );
    await Promise.all([
      forDevice.length && this.device.update((stored) => ({ ...stored, ...Object.fromEntries(forDevice) })),
      forServer.length && this.server.update((stored) => ({ ...stored, ...Object.fromEntries(forServer) })),
    ]);
  }

  setRingToneFile = (ringToneFile: string) => this.store({ ringToneFile });
  setHangupFile = (hangupFile: string) => this.store({ hangupFile });
  setInternalCallFile = (internalCallFile: string) => this.store({ internalCallFile });
  setInternalCallVolumePercent = (internalCallVolumePercent: number) =>
    this.store({ internalCallVolumePercent });
  removeInternalRingtone = () =>
    this.store({ internalCallFile: undefined, internalCallVolumePercent: undefined });

  setContactRingtoneSettings = (id: number, file?: string, volume?: number) =>
    this.setRingtone('contactRingtoneSettings', `${id}`, file, volume);
  removeContactRingtoneSettings = (id: string) => this.removeRingtone('contactRingtoneSettings', id);
  setRouteRingtoneSettings = (id: string, file?: string, volume?: number) =>
    this.setRingtone('routeRingtoneSettings', id, file, volume);
  removeRouteRingtoneSettings = (id: string) => this.removeRingtone('routeRingtoneSettings', id);

  destroy(): void {
    for (const remove of this.removers) remove?.();
    this.device.destroy();
    this.server.destroy();
  }

  private async setRingtone(kind: Ringtones, id: string, file?: string, volume?: number): Promise<void> {
    if (!id) throw new Error('Whose ring tone?');
    await this.changeRingtones(kind, (tones) => {
      const { ringtoneFile = defaultSounds.ringToneFile, ringtoneVolumePercentage = 100 } = tones[id] ?? {};
      const tone = {
        ringtoneFile: file ?? ringtoneFile,
        ringtoneVolumePercentage: volume ?? ringtoneVolumePercentage,
      };
      return { ...tones, [id]: tone };
    });
  }

  private removeRingtone = (kind: Ringtones, id: string) =>
    this.changeRingtones(kind, ({ [id]: _removed, ...others }) => others);

  private async changeRingtones(
    kind: Ringtones,
    change: (tones: RingtonesById) => RingtonesById,
  ): Promise<void> {
    await this.server.update((stored) => ({ ...stored, [kind]: change(stored[kind] ?? {}) }));
  }

  private update(): void {
    const { login, externalConfig } = this.around;
    const { baseUrl = '' } = login;
    const { ringToneSoftPhone, ringToneDeskPhone } = externalConfig?.value ?? {};
    const chosen = { ...defaultSounds, ...this.device.value, ...this.server.value };
    const repaired = mapAddresses(chosen, (file) => {
      const address = repairAddress(file, `${baseUrl}v2/api/data/`);
      return environment.production ? address : toThisServer(address, baseUrl);
    });
    this.settings.triggerIfChanged({
      ...repaired,
      ringToneWebRtcEnabled: ringToneSoftPhone ?? repaired.ringToneWebRtcEnabled,
      ringTonePhoneEnabled: ringToneDeskPhone ?? repaired.ringTonePhoneEnabled,
    });
  }
}
