import { Component, inject } from '@angular/core';
import type { UserChatStatus } from '../../../api/messages/call-signals';
import { DesktopShellFlags, MobileNativeHelper } from '../../../foundation/platform/shell';
import { StatusAppService } from '../../chat/contract/own-status';
import type { PresenceStatusMessages } from '../../people/contract/status-messages';
import { dataEventToSignal } from '../../shell/contract/signals';
import { osIntegrationSettings } from '../contract/os-integration-settings';
import { SettingsPage } from '../contract/settings-app';
import { bindRequest, bindSetting, bindStored, bindUserSetting } from '../shared/binding';
import { SettingChoiceComponent } from '../shared/setting-controls.component';
import { SettingTextComponent } from '../shared/setting-text.component';
import { StatusSettingComponent } from './status-setting.component';

const usualIdleMinutes = 5;
const usualLongIdleMinutes = 60;

const minutes = (...values: readonly number[]) =>
  values.map((value) => ({ value: value * 60_000, label: `${value} min` }));

/** What others see of the user in chats, also while nobody sits at the computer. */
@Component({
  selector: 'chat-status-settings',
  imports: [SettingChoiceComponent, SettingTextComponent, StatusSettingComponent],
  template: `
    <status-setting label="settings.chatStatus" [binding]="current" />
    <setting-choice
      label="settings.chatStatus.place"
      hint="settings.chatStatus.place.hint"
      [options]="places"
      [binding]="isLocal"
    />
    @if (!profileOnly()) {
      @if (phone) {
        <status-setting
          label="settings.chatStatus.background"
          hint="settings.chatStatus.background.hint"
          [binding]="background"
        />
      }
      @if (desktop) {
        <status-setting label="settings.chatStatus.idle" hint="settings.chatStatus.idle.hint" [binding]="idle" />
        <setting-choice
          label="settings.chatStatus.idleAfter"
          storage="Local"
          [options]="idleTimes"
          [binding]="idleAfter"
        />
        <status-setting
          label="settings.chatStatus.longIdle"
          hint="settings.chatStatus.longIdle.hint"
          [binding]="longIdle"
        />
        <setting-choice
          label="settings.chatStatus.longIdleAfter"
          storage="Local"
          [options]="longIdleTimes"
          [binding]="longIdleAfter"
        />
      }
      <setting-choice
        label="settings.chatStatus.push"
        hint="settings.chatStatus.push.hint"
        storage="User"
        [options]="pushStatuses"
        [binding]="push"
      />
      <setting-text label="settings.statusMessage" storage="User" [maxLength]="100" [binding]="pushMessage" />
    }
  `,
})
export class ChatStatusComponent {
  protected readonly desktop = DesktopShellFlags.desktopHost;
  protected readonly phone = MobileNativeHelper.mobileNative;
  protected readonly profileOnly = inject(SettingsPage).profileOnly;
  private readonly status = inject(StatusAppService);

  protected readonly current = bindRequest<PresenceStatusMessages>(
    dataEventToSignal(this.status.chatStatus),
    (chosen) => this.status.setChatStatusInternal(chosen),
  );
  protected readonly places = [
    { value: false, labelKey: 'settings.chatStatus.place.everywhere' },
    { value: true, labelKey: 'settings.chatStatus.place.here' },
  ];
  protected readonly isLocal = bindSetting(this.status.useLocalChatStatusSetting);

  protected readonly background = bindSetting(this.status.pushChatStatusSetting, {
    fallback: this.status.getDefaultPushChatStatus(),
  });
  protected readonly idle = bindSetting(this.status.idleChatStatusSetting, {
    fallback: this.status.getDefaultIdleChatStatus(),
  });
  protected readonly longIdle = bindSetting(this.status.extendedIdleChatStatusSetting, {
    fallback: this.status.getDefaultExtendedIdleChatStatus(),
  });
  protected readonly idleTimes = minutes(1, 2, usualIdleMinutes, 10, 15, 30);
  protected readonly longIdleTimes = minutes(15, 30, usualLongIdleMinutes, 120, 240);
  protected readonly idleAfter = bindStored(osIntegrationSettings.osIdleTimeoutMsecs, {
    fallback: usualIdleMinutes * 60_000,
  });
  protected readonly longIdleAfter = bindStored(osIntegrationSettings.osExtendedIdleTimeoutMsecs, {
    fallback: usualLongIdleMinutes * 60_000,
  });

  protected readonly pushStatuses = (['Online', 'Away', 'Offline'] as const).map((value) => ({
    value: value as UserChatStatus,
    labelKey: `ChatStatus.${value}`,
  }));
  protected readonly push = bindUserSetting('pushChatStatus');
  protected readonly pushMessage = bindUserSetting('pushChatStatusMessage');
}
