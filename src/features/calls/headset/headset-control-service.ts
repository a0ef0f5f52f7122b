import type { CallMediaService } from '#features/webrtc/contract/media';
import type { Clock } from '#foundation/clock';
import { DataEventDispatcher, type IDataEvent, type Remover } from '#foundation/contract/events';
import { getLogger } from '#foundation/contract/logging';
import { PromiseHelper } from '#foundation/contract/promises';
import type {
  HeadsetAction,
  HeadsetInfo,
  HeadsetIntegrationService,
  HeadsetState,
} from '#host/contract/headsets';
import type { NotificationService } from '#ui/frame/contract/notifications';
import type { AudioDeviceConfigService } from '../contract/audio-device-config';
import type { CallControlSettingsService } from '../contract/call-control-settings';
import type { CallInitiationHelper } from '../contract/call-initiation';
import type { CallControlService } from '../contract/calls';
import { HeadsetControlService } from '../contract/headset-control';
import { DialTriggers } from './dial-triggers';
import { type AppHeadsetState, findSelectedHeadset, idleHeadset, isLocalOrRemoteOpen } from './headset-state';

const log = getLogger('HeadsetControlService');
const reason = 'headset';

export interface HeadsetSurroundings {
  readonly clock: Clock;
  readonly calls: CallControlService;
  readonly media: Pick<CallMediaService, 'allCallMedia'>;
  readonly settings: Pick<CallControlSettingsService, 'callDeviceSettings' | 'availableAudioDevices'>;
  readonly audioConfigs: Pick<AudioDeviceConfigService, 'selectedConfig' | 'selectAudioConfigFromHeadsetId'>;
  readonly initiation: Pick<CallInitiationHelper, 'call'>;
  readonly notifications: Pick<NotificationService, 'publishError'>;
  /** Absent where no headset can be driven. */
  readonly headsets?: Omit<
    HeadsetIntegrationService,
    'headsetStates' | 'headsetWarnings' | 'updateMediaDevices' | 'allowHeadsetConnection'
  >;
}

export class HeadsetControlServiceImpl extends HeadsetControlService {
  readonly lastHeadsetControlState = new DataEventDispatcher<HeadsetState>();

  private readonly triggers: DialTriggers;
  private readonly sending = PromiseHelper.serialize();
  private readonly removers: readonly Remover[];
  /** What the headset has been told. */
  private told = idleHeadset;
  private choosing = false;

  constructor(private readonly around: HeadsetSurroundings) {
    super();
    const { calls, media, settings, audioConfigs, headsets, clock } = around;
    const update = () => this.update();
    this.triggers = new DialTriggers(clock, update);
    const changes = [
      calls.ownActiveCalls,
      calls.ringingWebRtc,
      calls.silencedWebRtc,
      media.allCallMedia,
      settings.callDeviceSettings,
      audioConfigs.selectedConfig,
    ] as IDataEvent<unknown>[];
    this.removers = headsets
      ? [
          ...changes.map((event) => event.on(update)),
          headsets.headsetList.on(update),
          headsets.onHeadsetAction.on((action) =>
            log.reason(`Headset button ${action.headsetActionType}`, this.perform(action))(),
          ),
          headsets.onHeadsetState.on((state) => {
            if (state.headsetId === this.told.activeHeadsetId) this.lastHeadsetControlState.trigger(state);
          }),
        ]
      : [];
  }

  async chooseHeadset(headsetId: string): Promise<boolean> {
    const headset = this.headsets.find((one) => one.headsetId === headsetId);
    const { audioConfigs, settings } = this.around;
    if (!headset) return false;
    if (audioConfigs.selectedConfig.value?.headsetId === headsetId) return true;
    const { audioInputs = [], audioOutputs = [] } = settings.availableAudioDevices.value ?? {};
    const isThere =
      audioInputs.some(({ deviceId }) => deviceId === headset.audioInputDeviceId) ||
      audioOutputs.some(({ deviceId }) => deviceId === headset.audioOutputDeviceId);
    if (!isThere) return false;
    // On the way, the sound may be where neither of the headsets is.
    this.choosing = true;
    try {
      await audioConfigs.selectAudioConfigFromHeadsetId(headsetId);
    } finally {
      this.choosing = false;
      this.update();
    }
    return true;
  }

  registerCallOpenTriggerId(triggerId: string, callNumber: string): void {
    this.triggers.register(triggerId, callNumber);
  }

  unregisterCallOpenTriggerId(triggerId: string): void {
    this.triggers.unregister(triggerId);
  }

  destroy(): void {
    for (const remove of this.removers) remove();
    this.triggers.destroy();
  }

  private get headsets(): readonly HeadsetInfo[] {
    return this.around.headsets?.headsetList.value?.headsets ?? [];
  }

  private get isCallOpen(): boolean {
    const { calls, media } = this.around;
    return isLocalOrRemoteOpen(calls.ownActiveCalls.value?.calls ?? [], media.allCallMedia.value);
  }

  private get isDisabled(): boolean {
    return !!this.around.settings.callDeviceSettings.value?.headsetButtonsDisabled;
  }

  private update(): void {
    const { headsets, notifications } = this.around;
    if (!headsets || this.choosing) return;
    this.sending
      .invoke(() => this.tell(headsets))
      .catch((error) => notifications.publishError(error, { key: 'headset.control.failed' }));
  }

  /** Only what has changed; a failed part is told again with the next change. */
  private async tell(headsets: NonNullable<HeadsetSurroundings['headsets']>): Promise<void> {
    const now = this.state();
    const ways: { readonly [K in keyof AppHeadsetState]-?: (value: never) => Promise<unknown> } = {
      activeHeadsetId: (id?: string) => headsets.setActiveHeadsetId(id),
      callOpen: (open: boolean) => headsets.callOpen(open),
      listenForOffhook: (listen: boolean) => headsets.listenForOffhook(listen),
      ringing: (ring: boolean) => headsets.ringing(ring),
      silencedRinging: (ring: boolean) => headsets.silencedRinging(ring),
      mute: (mute: boolean) => headsets.setMute(mute),
      localHold: (hold: boolean) => headsets.setLocalHold(hold),
    };
    for (const field of Object.keys(ways) as (keyof AppHeadsetState)[]) {
      if (now[field] === this.told[field]) continue;
      // Where there is no headset, the next one still has to hear it.
      if ((await ways[field](now[field] as never)) === false) continue;
      // Another headset knows nothing of the call yet.
      const isNew = field === 'activeHeadsetId';
      const forgotten = isNew ? { callOpen: false, mute: false, localHold: false } : {};
      this.told = { ...this.told, ...forgotten, [field]: now[field] };
    }
  }

  private state(): AppHeadsetState {
    const { calls, settings } = this.around;
    const current = calls.currentWebRtcCall.value;
    const activeHeadsetId = findSelectedHeadset(this.headsets, settings.callDeviceSettings.value)?.headsetId;
    if (this.isDisabled) return { ...idleHeadset, activeHeadsetId };
    return {
      activeHeadsetId,
      callOpen: this.isCallOpen,
      listenForOffhook: this.triggers.shouldListenForOffhook,
      ringing: !!calls.ringingWebRtc.value,
      silencedRinging: !!calls.silencedWebRtc.value,
      mute: !!current?.callActionInfo.muteLocal,
      localHold: !current && !!calls.heldWebRtcCall.value,
    };
  }

  private async perform({ headsetId, headsetActionType }: HeadsetAction): Promise<void> {
    if (this.isDisabled) return;
    const { calls, initiation } = this.around;
    const [current, held] = [calls.currentWebRtcCall.value, calls.heldWebRtcCall.value];
    switch (headsetActionType) {
      case 'Pickup':
        // Whoever lifts another headset wants to speak with it.
        await this.chooseHeadset(headsetId);
        if (calls.ringingWebRtc.value || calls.silencedWebRtc.value) await calls.acceptRinging(reason);
        else if (held && !current) await calls.unhold(held);
        else if (!this.isCallOpen) initiation.call(this.triggers.latestNumber);
        break;
      case 'Hangup':
        if (current) await calls.hangupCurrentCall(reason);
        else if (calls.ringingWebRtc.value) await calls.rejectRinging('UserDecline', reason);
        break;
      case 'Mute':
        if (current) await calls.muteLocal(current, reason);
        break;
      case 'UnMute':
        if (current) await calls.unmuteLocal(current, reason);
        break;
    }
  }
}
