import { Component, inject } from '@angular/core';
import { EmojiPreferences } from '#features/chat/contract/emoji-preferences';
import { NotificationSettingsService } from '#features/notifications/contract/notification-settings';
import { TranslateService } from '#foundation/contract/texts';
import { DesktopShellFlags } from '#foundation/platform/shell';
import { injectRequest } from '#ui/frame/shared/request';
import { DialogService } from '#ui/widgets/dialog';
import { TranslatePipe } from '#ui/widgets/translate';
import { bindSetting, bindUserSetting } from '../shared/binding';
import { SettingComponent } from '../shared/setting.component';
import { SettingSwitchComponent } from '../shared/setting-controls.component';

@Component({
  selector: 'chat-misc-settings',
  imports: [SettingComponent, SettingSwitchComponent, TranslatePipe],
  template: `
    <setting-switch label="settings.xmppAvatarChange" [binding]="avatar" />
    @if (desktop) {
      <setting-switch
        label="settings.useFocusForMarkRead"
        hint="settings.useFocusForMarkRead.hint"
        storage="Local"
        [binding]="focus"
      />
    }
    <ui-setting label="settings.emojis" hint="settings.emojis.hint">
      <button class="btn" type="button" [disabled]="request.running()" (click)="forgetEmojis()">{{ 'settings.emojis.forget' | translate }}</button>
    </ui-setting>
  `,
})
export class ChatMiscSettingsComponent {
  protected readonly desktop = DesktopShellFlags.desktopHost;
  private readonly emojis = inject(EmojiPreferences);
  private readonly dialogs = inject(DialogService);
  private readonly texts = inject(TranslateService);
  protected readonly request = injectRequest();

  protected readonly avatar = bindUserSetting('xmppAvatarChange');
  protected readonly focus = bindSetting(inject(NotificationSettingsService).useFocusForMarkRead);

  protected async forgetEmojis(): Promise<void> {
    const confirmed = await this.dialogs.ask({
      title: this.texts.getTranslation('settings.emojis.question'),
      text: this.texts.getTranslation('settings.emojis.hint'),
      confirm: this.texts.getTranslation('settings.emojis.forget'),
      cancel: this.texts.getTranslation('generic.cancel'),
    });
    const forget = () => Promise.all([this.emojis.topEmojis.set({}), this.emojis.topReactions.set({})]);
    if (confirmed) await this.request.run(forget, 'generic.save.fail');
  }
}
