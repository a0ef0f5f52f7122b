import { PlatformInfo } from '../../../foundation/contract/client';
import { DocuPageId } from '../../documentation/contract/pages';
import type { SettingsSection } from '../../settings/contract/sections';

export const audioDevicesSection: SettingsSection = {
  id: 'audioProfiles',
  storage: 'Local',
  help: DocuPageId.AUDIO_DEVICES,
  when: ({ phone }) => !phone,
  load: () => import('../settings/audio-devices.component').then((file) => file.AudioDevicesComponent),
};

export const cameraSection: SettingsSection = {
  id: 'camera',
  storage: 'Local',
  load: () => import('../settings/camera.component').then((file) => file.CameraComponent),
};

export const ringTonesSection: SettingsSection = {
  id: 'notificationsRingtone',
  storage: 'Local',
  load: () => import('../settings/ring-tones.component').then((file) => file.RingTonesComponent),
};

export const customRingTonesSection: SettingsSection = {
  id: 'notificationsCustomRingtones',
  storage: 'Server',
  when: ({ telephony }) => !!telephony?.routeSettings?.length,
  load: () => import('../settings/custom-ring-tones.component').then((file) => file.CustomRingTonesComponent),
};

export const soundOutputsSection: SettingsSection = {
  id: 'notificationsDevice',
  storage: 'Local',
  when: ({ phone }) => !phone && !PlatformInfo.isMobile(),
  load: () => import('../settings/sound-outputs.component').then((file) => file.SoundOutputsComponent),
};

/** Sounds that the user has uploaded, for all the settings where a sound is chosen. */
export const ownSoundsSection: SettingsSection = {
  id: 'notificationsUpload',
  storage: 'Server',
  load: () => import('../settings/own-sounds.component').then((file) => file.OwnSoundsComponent),
};
