/*
 * Combines the stored choice of the user with what server, rights, browser and WebRTC phone
 * currently allow, and publishes the settings that calls really use. Every source leads to the
 * same update step, which reads all current values anew, so the order in which they arrive does
 * not matter. Changes go the other way: they are checked against the possibilities, written to the
 * store, and come back through its event. A choice that is impossible now is replaced only in the
 * published settings and stays in the store.
 */
import type { LoginService } from '#api/contract/login';
import type { VoipSettingsInfoResponse } from '#api/messages/telephony-settings';
import type { VoipSettingsInfoService } from '#features/settings/contract/voip-settings';
import { getSinkId } from '#features/webrtc/contract/media';
import type { WebRtcSettingsInfo } from '#features/webrtc/contract/webrtc';
import type { Clock } from '#foundation/clock';
import { DataEventDispatcher, EventDispatcher, type IDataEvent } from '#foundation/contract/events';
import { getLogger } from '#foundation/contract/logging';
import type { RightsService } from '#ui/frame/contract/rights';
import type { SettingsStoreService, StoredSettingInfo } from '#ui/frame/contract/settings-store';
import {
  type AudioDevices,
  type AvailableCallDeviceSettings,
  CallControlSettingsService,
  type CallDeviceSettings,
  type CallDeviceType,
  type PersistedCallControlSettings,
} from '../contract/call-control-settings';
import { customAudioConfigs } from './audio-configs';
import { availableDevices, unpluggedDevices } from './available-devices';
import { acceptedChoice, fixCallDeviceType } from './device-choice';
import { effectiveSettings } from './effective-settings';

const storedSettings: StoredSettingInfo<PersistedCallControlSettings> = {
  key: 'CallControlService.Settings',
  storeLocation: 'Local',
  defaultValue: {},
};

/** A phone that waits for a slow store would miss its calls. */
const storeMsecs = 2000;

const log = getLogger('CallControlSettingsService');

/**
 * With devices 201 and 202, a wanted 202 gives 202, while 999 or undefined gives 201. An empty
 * list gives undefined.
 */
const idOrFirst = (devices: readonly { readonly id: number }[], wanted: number | undefined) =>
  (devices.find(({ id }) => id === wanted) ?? devices[0])?.id;

export interface SettingsSurroundings {
  readonly store: SettingsStoreService;
  readonly voipSettings: Pick<VoipSettingsInfoService, 'voipSettingsInfo'>;
  readonly rights: Pick<RightsService, 'hasRight' | 'onRights' | 'onInitDone'>;
  readonly login: Pick<LoginService, 'onLoggedInChanged'>;
  readonly clock: Clock;
}

export class CallControlSettingsServiceImpl extends CallControlSettingsService {
  readonly callDeviceSettings = new DataEventDispatcher<CallDeviceSettings>();
  readonly availableCallDeviceSettings = new DataEventDispatcher<AvailableCallDeviceSettings>();
  readonly availableAudioDevices = new DataEventDispatcher<AudioDevices>();
  readonly unavailableAudioDevices = new DataEventDispatcher<AudioDevices>();
  readonly webRtcInputDevicesEnumerated = new DataEventDispatcher(false);
  readonly webRtcInputDevicesUpdated = new EventDispatcher();
  readonly callControlSettings;

  private readonly customConfigs;
  private readonly removers: (() => void)[];
  private webRtc?: WebRtcSettingsInfo;
  /**
   * Set once and not reset: from then on update also works with the default value of the store.
   */
  private storeIsSlow = false;
  /** Changes that wait, and the one step in which they will be made. */
  private early: PersistedCallControlSettings = {};
  private earlyChange?: Promise<void>;

  constructor(private readonly around: SettingsSurroundings) {
    super();
    const { store, voipSettings, rights, clock } = around;
    this.callControlSettings = store.dataEvent(storedSettings);
    this.customConfigs = store.dataEvent(customAudioConfigs);
    const update = () => this.update();
    // The functions that end each subscription, and the timer too, so that destroy can undo them
    // all. The two store events above have to exist first, because they are subscribed to here.
    this.removers = [
      clock.after(storeMsecs, () => {
        this.storeIsSlow = true;
        this.update();
      }),
      ...[this.callControlSettings, this.customConfigs, voipSettings.voipSettingsInfo, rights.onRights].map(
        (event) => (event as IDataEvent<unknown>).on(update),
      ),
      rights.onInitDone.on(update),
    ];
  }

  /** The phone in this client needs these settings itself, so it comes later. */
  follow(webRtc: IDataEvent<WebRtcSettingsInfo>): void {
    this.removers.push(
      webRtc.on((info) => {
        this.webRtc = info;
        this.update();
      }),
    );
  }

  async setDeviceType(type: CallDeviceType): Promise<void> {
    // Until what the user may do is known, there are fewer.
    await this.callDeviceSettings.awaitDefined();
    // Surely defined here, because update publishes the available devices before the settings
    // awaited above.
    const { deviceTypes, bridgeDevices, sipClients } = this.availableCallDeviceSettings.value!;
    if (!deviceTypes.includes(type)) throw new Error(`There is no device of type ${type}`);
    const { bridgeDeviceId, sipClientId } = this.callControlSettings.value;
    // Mobile and SipClient need a particular device, so an id that is missing or no longer exists
    // is replaced by the first one. For the other types the stored ids are left as they are.
    return this.updateSettings({
      type,
      ...(type === 'Mobile' && { bridgeDeviceId: idOrFirst(bridgeDevices, bridgeDeviceId) }),
      ...(type === 'SipClient' && { sipClientId: idOrFirst(sipClients, sipClientId) }),
    });
  }

  updateSettings(changes: PersistedCallControlSettings): Promise<void> {
    // While early changes still wait, a new one joins them even if the possibilities are known by
    // now. Otherwise it could be stored first and then be overwritten by an older one.
    if (this.possibilities && !this.earlyChange) return this.change(changes);
    // The later change wins for each key: type Mobile with bridge device 201, then type External,
    // gives External and keeps 201. An explicit undefined also overrides the stored value.
    this.early = { ...this.early, ...changes };
    this.earlyChange ??= this.makeEarlyChange();
    return this.earlyChange;
  }

  destroy(): void {
    for (const remove of this.removers) remove();
    this.callControlSettings.destroy();
    this.customConfigs.destroy();
  }

  /** Known as soon as the server has told what there is and what the user may do. */
  private get possibilities(): AvailableCallDeviceSettings | undefined {
    const isDecided = this.around.rights.onInitDone.value || this.isGuest;
    return isDecided ? this.availableCallDeviceSettings.value : undefined;
  }

  private get isGuest(): boolean {
    return this.around.login.onLoggedInChanged.value === 'Anonymous';
  }

  private async makeEarlyChange(): Promise<void> {
    // Even if the settings are there already, await gives control back first, so updateSettings
    // has stored this promise before it is cleared below.
    await this.callDeviceSettings.awaitDefined();
    const changes = this.early;
    // Emptied before writing, so that changes from now on go their own way. If the write fails,
    // everybody who waited gets the error and the collected changes are not tried again.
    this.early = {};
    this.earlyChange = undefined;
    await this.change(changes);
  }

  private async change(changes: PersistedCallControlSettings): Promise<void> {
    // Merging inside the callback uses what the store holds at that moment. With a slow store this
    // may be much later than the call, and a copy taken earlier would overwrite it.
    await this.callControlSettings.update((stored) => {
      const choice = { ...stored, ...changes };
      return this.possibilities ? acceptedChoice(choice, stored, this.possibilities) : choice;
    });
  }

  private update(): void {
    const { value: own } = this.around.voipSettings.voipSettingsInfo;
    // Guests have no settings on the server, so only for them own may be missing.
    if (this.webRtc?.serverSupport === undefined || !(own || this.isGuest)) return;
    const mayUseWebRtc = this.isGuest || this.around.rights.hasRight('WebRTC');
    const available = availableDevices(this.webRtc, own, mayUseWebRtc);
    this.updateAudioDevices(available);
    // Has to come before possibilities is read, which takes its value from here.
    this.availableCallDeviceSettings.triggerIfChanged(available);

    const { possibilities } = this;
    if (!possibilities || !(this.callControlSettings.triggered || this.storeIsSlow)) return;
    const { value: chosen } = this.callControlSettings;
    const choice = fixCallDeviceType(chosen, possibilities);
    if (own) this.rememberMessage(chosen, own);
    const { value: before } = this.callDeviceSettings;
    const settings = effectiveSettings(choice, available, own);
    // Logs when the replacement begins, not on each update while it lasts: the type must differ
    // from both the choice and the one published before.
    if (chosen.type && choice.type !== chosen.type && choice.type !== before?.type) {
      log.w(`No calls from ${chosen.type} now, but from ${choice.type ?? 'nothing'}`)();
    }
    this.callDeviceSettings.triggerIfChanged(settings);
    // Comes after the settings are published, so that listeners find the new microphone there. The
    // first settings are no change and trigger nothing.
    if (before && getSinkId(before.audioInputDevice) !== getSinkId(settings.audioInputDevice)) {
      this.webRtcInputDevicesUpdated.trigger();
    }
  }

  /** The server knows only the message of now; the one of the other state has to come back with it. */
  private rememberMessage(
    chosen: PersistedCallControlSettings,
    { dnd, message = '' }: Pick<VoipSettingsInfoResponse, 'dnd' | 'message'>,
  ): void {
    const name = dnd ? 'dndMessage' : 'onlineMessage';
    // A missing message counts as an empty one. This comparison also ends the circle: storing the
    // message causes another update, which then finds it equal.
    if ((chosen[name] ?? '') === message) return;
    log.reason('Remember a status message', this.updateSettings({ [name]: message }))();
  }

  private updateAudioDevices({ userMediaDevices }: AvailableCallDeviceSettings): void {
    // A headset that is there all the time would later look like one that was just plugged in.
    if (!userMediaDevices?.enumerated) return;
    const { audioInputs, audioOutputs } = userMediaDevices;
    const now = { audioInputs, audioOutputs };
    // Read before either value is replaced. A device that went earlier is only in the first list,
    // one that went just now only in the second.
    const before = [this.unavailableAudioDevices.value, this.availableAudioDevices.value];
    const used = new Set(
      this.customConfigs.value.flatMap(({ inputDeviceId, outputDeviceId }) => [
        inputDeviceId,
        outputDeviceId,
      ]),
    );
    this.unavailableAudioDevices.triggerIfChanged(unpluggedDevices(now, before, (id) => used.has(id)));
    this.availableAudioDevices.triggerIfChanged(now);
    // Comes last, so that whoever waits for it finds both lists filled.
    this.webRtcInputDevicesEnumerated.triggerIfChanged(true);
  }
}
