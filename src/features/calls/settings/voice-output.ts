import { inject } from '@angular/core';
import { getSinkId } from '#features/webrtc/contract/media';
import { CallControlSettingsService } from '../contract/call-control-settings';
import { AudioNotificationSettingsService } from '../contract/sound-settings';

/** From which speaker voice messages are heard, as the user wants it; empty for the system's. */
export function voiceOutput(): () => string {
  const sounds = inject(AudioNotificationSettingsService, { optional: true })?.audioNotificationSettings;
  const devices = inject(CallControlSettingsService, { optional: true })?.callDeviceSettings;
  return () => {
    const { voiceBoxOutputDeviceType, audioNotificationOutputDeviceId } = sounds?.value ?? {};
    return voiceBoxOutputDeviceType === 'Notification'
      ? (audioNotificationOutputDeviceId ?? '')
      : getSinkId(devices?.value?.audioOutputDevice);
  };
}
