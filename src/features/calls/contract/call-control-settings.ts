import type { BridgeDevice, Data, Route, SipClient, SipPhone } from '#api/contract/messages';
import type {
  AudioProcessing,
  MediaDevice,
  MediaStreamType,
  UserMediaDevices,
} from '#features/webrtc/contract/media';
import { VideoFilter } from '#features/webrtc/contract/media';
import type { IDataEvent, IEvent } from '#foundation/contract/events';
import { call, dataEvent, describeService, event } from '#foundation/contract/messaging';

/** `Phone` is a desk phone, `Mobile` a bridge device, `WebRTC` this client itself. */
export type CallDeviceType = 'Phone' | 'Mobile' | 'SipClient' | 'External' | 'WebRTC';

/** For which calls the active calls screen opens; `Auto` decides by the device type. */
export type CallMode = 'None' | 'All' | 'VideoScreen' | 'WebRtc' | 'Auto';

/** From what the user calls, and with which devices; an impossible choice has been replaced already. */
export interface CallDeviceSettings {
  /** Absent when the user has nothing to call from. */
  readonly type?: CallDeviceType;
  readonly sipPhone?: Data<SipPhone>;
  readonly bridgeDevice?: Data<BridgeDevice>;
  readonly sipClient?: Data<SipClient>;
  readonly externalNumber?: string;
  readonly activeRoute?: Data<Route>;
  readonly activeRouteId?: number;

  readonly webRtcSelectedPhone?: Data<SipPhone>;
  /** The phones that this client can be. */
  readonly webRtcEnabledSipPhones: readonly Data<SipPhone>[];
  readonly autoAnswerAllowed: boolean;

  readonly audioInputDevice?: MediaDevice;
  readonly audioProcessing: AudioProcessing;
  readonly audioOutputDevice?: MediaDevice;
  readonly audioOutputVolumePercent: number;
  readonly videoInputDevice?: MediaDevice;
  /** What others see in place of the room behind the user. */
  readonly videoFilter?: VideoFilter;
  /** The headset only carries the sound. */
  readonly headsetButtonsDisabled: boolean;

  readonly dnd: boolean;
  /** Published as the user's status while do-not-disturb is on. */
  readonly dndMessage?: string;
  /** Published as the user's status while do-not-disturb is off. */
  readonly onlineMessage?: string;

  // When the active calls screen opens; the second of each pair is for small layouts.
  readonly openActiveCallsForCalls: CallMode;
  readonly openActiveCallsForCallsOnSmall: CallMode;
  readonly openActiveCallsRinging: boolean;
  readonly openActiveCallsRingingOnSmall: boolean;
}

/** From what the user could call. */
export interface AvailableCallDeviceSettings {
  readonly deviceTypes: readonly CallDeviceType[];
  readonly sipPhones: readonly Data<SipPhone>[];
  readonly bridgeDevices: readonly Data<BridgeDevice>[];
  readonly sipClients: readonly Data<SipClient>[];
  readonly externalNumber: boolean;
  readonly activeRoutes: readonly Data<Route>[];

  readonly webRtcTypes: readonly MediaStreamType[];
  readonly webRtcSipPhones: readonly Data<SipPhone>[];
  readonly userMediaDevices?: UserMediaDevices;
}

export interface AudioDevices {
  readonly audioInputs: readonly MediaDevice[];
  readonly audioOutputs: readonly MediaDevice[];
}

/** What the user has chosen on this device, possible or not; whatever is absent was never chosen. */
export interface PersistedCallControlSettings {
  readonly type?: CallDeviceType;
  readonly sipPhoneId?: number;
  readonly bridgeDeviceId?: number;
  readonly sipClientId?: number;
  readonly externalNumber?: string;

  readonly webRtcSelectedSipPhoneId?: number;
  /** The phones that this client is to be. */
  readonly webRtcRegisteredSipPhoneIds?: readonly number[];
  readonly autoAnswerAllowed?: boolean;

  // An empty id stands for the system's default device.
  readonly audioInputDeviceId?: string;
  readonly audioOutputDeviceId?: string;
  readonly videoInputDeviceId?: string;
  readonly videoFilter?: VideoFilter;
  readonly audioOutputVolumePercent?: number;
  readonly audioProcessing?: AudioProcessing;
  readonly headsetButtonsDisabled?: boolean;

  readonly dndMessage?: string;
  readonly onlineMessage?: string;

  readonly openActiveCallsForCalls?: CallMode;
  readonly openActiveCallsForCallsOnSmall?: CallMode;
  readonly openActiveCallsRinging?: boolean;
  readonly openActiveCallsRingingOnSmall?: boolean;
}

/** Keeps from what the user calls. Both ways to change it resolve once the change is in force. */
export abstract class CallControlSettingsService {
  abstract readonly callDeviceSettings: IDataEvent<CallDeviceSettings>;
  abstract readonly availableCallDeviceSettings: IDataEvent<AvailableCallDeviceSettings>;
  abstract readonly callControlSettings: IDataEvent<PersistedCallControlSettings>;

  abstract readonly availableAudioDevices: IDataEvent<AudioDevices>;
  /** Unplugged devices that one of the user's audio configurations still names. */
  abstract readonly unavailableAudioDevices: IDataEvent<AudioDevices>;
  abstract readonly webRtcInputDevicesEnumerated: IDataEvent<boolean>;
  /** Another microphone is in use; whoever was muted still is. */
  abstract readonly webRtcInputDevicesUpdated: IEvent;

  /** With the device that was last chosen for this type, if need be the first one; fails when there is none. */
  abstract setDeviceType(type: CallDeviceType): Promise<void>;
  /** What is not named stays as it is; `undefined` takes a choice back. */
  abstract updateSettings(changes: PersistedCallControlSettings): Promise<void>;
}

export const callControlSettingsDescription = describeService(
  CallControlSettingsService,
  'callControlSettings',
  {
    callDeviceSettings: dataEvent(),
    availableCallDeviceSettings: dataEvent(),
    callControlSettings: dataEvent(),
    availableAudioDevices: dataEvent(),
    unavailableAudioDevices: dataEvent(),
    webRtcInputDevicesEnumerated: dataEvent(),
    webRtcInputDevicesUpdated: event(),
    setDeviceType: call(),
    updateSettings: call(),
  },
);
