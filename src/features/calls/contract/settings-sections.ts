import { DocuPageId } from '#features/documentation/contract/pages';
import type { SettingsSectionDescriptor } from '#features/settings/contract/sections';
import { PlatformInfo } from '#foundation/contract/client';
import type { AppType } from '#ui/frame/contract/layout';

export const audioDevicesSection: SettingsSectionDescriptor = {
  id: 'audioProfiles',
  storageLocation: 'Local',
  help: DocuPageId.AUDIO_DEVICES,
  isAllowed: ({ phone }) => !phone,
  load: () =>
    import('../settings/manage-audio-devices.component').then((file) => file.ManageAudioDevicesComponent),
};

export const cameraSection: SettingsSectionDescriptor = {
  id: 'camera',
  storageLocation: 'Local',
  load: () =>
    import('../settings/manage-video-device.component').then((file) => file.ManageVideoDeviceComponent),
};

export const ringTonesSection: SettingsSectionDescriptor = {
  id: 'notificationsRingtone',
  storageLocation: 'Local',
  load: () =>
    import('../settings/ringtone-settings.component').then((file) => file.RingtoneSettingsComponent),
};

export const customRingTonesSection: SettingsSectionDescriptor = {
  id: 'notificationsCustomRingtones',
  storageLocation: 'Server',
  isAllowed: ({ telephony }) => !!telephony?.routeSettings?.length,
  load: () =>
    import('../settings/manage-notification-ringtone.component').then(
      (file) => file.ManageNotificationRingtoneComponent,
    ),
};

export const newRingtoneApp: AppType = {
  name: 'NewRingtone',
  load: () => import('../settings/new-ringtone.component').then((file) => file.NewRingtoneComponent),
};

export const soundOutputsSection: SettingsSectionDescriptor = {
  id: 'notificationsDevice',
  storageLocation: 'Local',
  isAllowed: ({ phone }) => !phone && !PlatformInfo.isMobile(),
  load: () =>
    import('../settings/notification-output-device.component').then(
      (file) => file.NotificationOutputDeviceComponent,
    ),
};

/** Sounds that the user has uploaded, for all the settings where a sound is chosen. */
export const ownSoundsSection: SettingsSectionDescriptor = {
  id: 'notificationsUpload',
  storageLocation: 'Server',
  load: () => import('../settings/own-sounds.component').then((file) => file.OwnSoundsComponent),
};
