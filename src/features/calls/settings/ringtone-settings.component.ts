import { Component, computed, inject } from '@angular/core';
import { bindRequest, type SettingBinding } from '#features/settings/shared/binding';
import { followExternalConfig } from '#features/settings/shared/external-config';
import { SettingSwitchComponent } from '#features/settings/shared/setting-controls.component';
import { MobileNativeHelper } from '#foundation/platform/shell';
import { RightsService } from '#ui/frame/contract/rights';
import { dataEventToSignal } from '#ui/frame/contract/signals';
import { type AudioNotificationSettings, AudioNotificationSettingsService } from '../contract/sound-settings';
import { SoundChoiceComponent } from './sound-choice.component';
import { SoundPreview, soundOptions } from './sounds';
import { VolumeComponent } from './volume.component';

/** What is to be heard of calls and messages, and how loud. */
@Component({
  selector: 'ringtone-settings',
  imports: [SettingSwitchComponent, SoundChoiceComponent, VolumeComponent],
  template: `
    <setting-switch
      label="settings.ringTone.here"
      [binding]="here"
      [disabled]="config()?.ringToneSoftPhone !== undefined"
    />
    <setting-switch
      label="settings.ringTone.phone"
      hint="settings.ringTone.phone.hint"
      [binding]="phone"
      [disabled]="config()?.ringToneDeskPhone !== undefined"
    />
    <sound-choice
      label="settings.ringTone.file"
      [options]="sounds()"
      [binding]="file"
      [preview]="preview"
      [volume]="volume.value() ?? 100"
    />
    <volume-setting label="settings.ringTone.volume" [binding]="volume" />
    @if (!inPhoneApp) { <volume-setting label="settings.ringTone.waitingVolume" [binding]="waitingVolume" /> }
    <sound-choice label="settings.ringTone.ending" [options]="sounds()" [binding]="ending" [preview]="preview" />
    @if (rights()?.has('XmppSend')) {
      <setting-switch label="settings.messageSound" [binding]="messages" />
      <setting-switch
        label="settings.messageSound.inCall"
        [binding]="messagesInCall"
        [disabled]="!messages.value()"
      />
    }
  `,
})
export class RingtoneSettingsComponent {
  /** There, the phone itself says that somebody calls. */
  protected readonly inPhoneApp = MobileNativeHelper.mobileNative;
  protected readonly rights = dataEventToSignal(inject(RightsService).onRights);
  private readonly settings = inject(AudioNotificationSettingsService);
  private readonly chosen = dataEventToSignal(this.settings.audioNotificationSettings);
  protected readonly config = followExternalConfig();

  protected readonly sounds = soundOptions();
  protected readonly preview = new SoundPreview();
  protected readonly file = this.bind('ringToneFile');
  protected readonly ending = this.bind('hangupFile');
  protected readonly here = this.bind('ringToneWebRtcEnabled');
  protected readonly phone = this.bind('ringTonePhoneEnabled');
  protected readonly volume = this.bind('ringToneVolumePercent');
  protected readonly waitingVolume = this.bind('callWaitingVolumePercent');
  protected readonly messages = this.bind('chatMessageNotificationSoundEnabled');
  protected readonly messagesInCall = this.bind('chatMessageNotificationInCallEnabled');

  private bind<K extends keyof AudioNotificationSettings>(
    name: K,
  ): SettingBinding<AudioNotificationSettings[K]> {
    const value = computed(() => this.chosen()?.[name]);
    return bindRequest(value, (wanted) => this.settings.store({ [name]: wanted }));
  }
}
