import type { IDataEvent } from '#foundation/contract/events';

/** The tone of one caller, or of one line. */
export interface RingtoneSettings {
  readonly ringtoneFile?: string;
  readonly ringtoneVolumePercentage?: number;
}

/** By the id of the contact or of the line. */
export type RingtonesById = Readonly<Record<string, RingtoneSettings>>;

/** Speakers and screens differ, so each device keeps these for itself. */
export interface DeviceSoundSettings {
  readonly chatMessageNotificationSoundEnabled: boolean;
  readonly chatMessageNotificationInCallEnabled: boolean;
  readonly chatMessageNotificationFile: string;
  readonly chatMessageNotificationVolumePercent: number;
  /** Many messages in a row are heard once. */
  readonly chatMessageNotificationSpamMs: number;

  readonly ringToneWebRtcEnabled: boolean;
  readonly ringTonePhoneEnabled: boolean;
  readonly ringToneFile: string;
  readonly ringToneVolumePercent: number;
  readonly ringToneDevice?: string;
  readonly callWaitingFile: string;
  readonly callWaitingVolumePercent: number;
  readonly hangupFile: string;
  readonly dialToneFile: string;

  readonly audioNotificationOutputDeviceId?: string;
  readonly audioNotificationOutputDeviceLabel?: string;
  readonly voiceBoxOutputDeviceType: 'Call' | 'Notification';
}

/** The user finds these on every device. */
export interface SharedSoundSettings {
  /** For calls of colleagues. */
  readonly internalCallFile?: string;
  readonly internalCallVolumePercent?: number;
  readonly routeRingtoneSettings: RingtonesById;
  readonly contactRingtoneSettings: RingtonesById;
}

export type AudioNotificationSettings = DeviceSoundSettings & SharedSoundSettings;

const folder = 'assets/base/general/sound-files';

export const defaultSounds: AudioNotificationSettings = {
  chatMessageNotificationSoundEnabled: true,
  chatMessageNotificationInCallEnabled: false,
  chatMessageNotificationFile: `${folder}/nachricht.wav`,
  chatMessageNotificationVolumePercent: 60,
  chatMessageNotificationSpamMs: 5000,

  ringToneWebRtcEnabled: true,
  ringTonePhoneEnabled: true,
  ringToneFile: `${folder}/klingelton.wav`,
  ringToneVolumePercent: 100,
  callWaitingFile: `${folder}/anklopfen.wav`,
  callWaitingVolumePercent: 30,
  hangupFile: `${folder}/callended.wav`,
  dialToneFile: `${folder}/freizeichen.wav`,
  voiceBoxOutputDeviceType: 'Call',

  routeRingtoneSettings: {},
  contactRingtoneSettings: {},
};

/** What the user has chosen to hear. */
export abstract class AudioNotificationSettingsService {
  abstract readonly audioNotificationSettings: IDataEvent<AudioNotificationSettings>;
  /** Changes what is given, and keeps the rest. */
  abstract store(changes: Partial<AudioNotificationSettings>): Promise<void>;

  abstract setRingToneFile(file: string): Promise<void>;
  abstract setHangupFile(file: string): Promise<void>;
  abstract setInternalCallFile(file: string): Promise<void>;
  abstract setInternalCallVolumePercent(volumePercent: number): Promise<void>;
  abstract removeInternalRingtone(): Promise<void>;

  abstract setContactRingtoneSettings(contactId: number, file?: string, volume?: number): Promise<void>;
  abstract removeContactRingtoneSettings(contactId: string): Promise<void>;
  abstract setRouteRingtoneSettings(routeId: string, file?: string, volume?: number): Promise<void>;
  abstract removeRouteRingtoneSettings(routeId: string): Promise<void>;
}
