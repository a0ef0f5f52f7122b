import { computed, DestroyRef, inject, type Signal, signal } from '@angular/core';
import { ApiClientService } from '#api/contract/api-client';
import { EntityDisplay } from '#api/messages/data-access';
import { VoipSettingsInfoService } from '#features/settings/contract/voip-settings';
import type { SettingOption } from '#features/settings/shared/setting-controls.component';
import { getLogger } from '#foundation/contract/logging';
import { describeAttachment } from '#ui/forms/shared/attachment-edit';
import { NotificationService } from '#ui/frame/contract/notifications';
import { latestOf } from '#ui/frame/contract/signals';
import { AudioNotificationSettingsService, defaultSounds } from '../contract/sound-settings';

const log = getLogger('Sounds');
const { ringToneFile, callWaitingFile, chatMessageNotificationFile, hangupFile } = defaultSounds;

/** What comes with the application. */
const builtIn: readonly SettingOption<string>[] = [
  { value: ringToneFile, labelKey: 'settings.sound.ringing' },
  { value: callWaitingFile, labelKey: 'settings.sound.knocking' },
  { value: chatMessageNotificationFile, labelKey: 'settings.sound.message' },
  { value: hangupFile, labelKey: 'settings.sound.ending' },
];

export interface UploadedSound {
  readonly id: number;
  readonly name: string;
  readonly url: string;
  /** The user's own, and not the company's. */
  readonly own: boolean;
}

/** What the server keeps. Runs where `inject` works. */
export function uploadedSounds(): Signal<readonly UploadedSound[]> {
  const api = inject(ApiClientService);
  const telephony = inject(VoipSettingsInfoService);
  const person = latestOf(() => telephony.observePerson(0));
  return computed(() => {
    const { soundFiles = [], userNotificationSoundIds = [] } = person()?.notificationSounds ?? {};
    return soundFiles.flatMap(({ id, name }) => {
      const display = EntityDisplay.of({ id, type: 'SoundFile', mimeType: 'audio/wav' });
      const { url } = describeAttachment(id, display, api);
      const own = userNotificationSoundIds.includes(id);
      return url ? { id, url, own, name: name || String(id) } : [];
    });
  });
}

/** All that can be heard: ours, the company's and the user's own. Runs where `inject` works. */
export function soundOptions(): Signal<readonly SettingOption<string>[]> {
  const uploaded = uploadedSounds();
  return computed(() => [...builtIn, ...uploaded().map(({ url, name }) => ({ value: url, label: name }))]);
}

/** Lets the user hear a sound before choosing it, one at a time; ends with the component. */
export class SoundPreview {
  /** The button that was pressed, as the same sound may be chosen in several places. */
  readonly playing = signal<object | undefined>(undefined);
  private audio?: HTMLAudioElement;
  private readonly notifications = inject(NotificationService);
  private readonly settings = inject(AudioNotificationSettingsService).audioNotificationSettings;

  constructor() {
    inject(DestroyRef).onDestroy(() => this.stop());
  }

  /** Called again for what is playing, it stops. */
  toggle(button: object, file: string, volumePercent = 100): void {
    const wasPlaying = this.playing() === button;
    this.stop();
    if (wasPlaying || !file) return;
    const audio = new Audio(file);
    audio.volume = volumePercent / 100;
    audio.onended = () => this.stop();
    this.audio = audio;
    this.playing.set(button);
    this.play(audio).catch((error) => {
      log.reason('Preview', error)();
      if (this.audio !== audio) return;
      this.stop();
      this.notifications.publishError(undefined, { key: 'settings.sound.unplayable' });
    });
  }

  /** From the speaker that it will come from. */
  private async play(audio: HTMLAudioElement): Promise<void> {
    await audio.setSinkId?.(this.settings.value?.audioNotificationOutputDeviceId ?? '').catch(() => {});
    await audio.play();
  }

  stop(): void {
    this.audio?.pause();
    this.audio = undefined;
    this.playing.set(undefined);
  }
}
