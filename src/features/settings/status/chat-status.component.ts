import { Component, computed, inject, signal } from '@angular/core';
import type { UserChatStatus } from '#api/messages/call-signals';
import { StatusAppService } from '#features/chat/contract/own-status';
import type { PresenceStatusMessages } from '#features/people/contract/status-messages';
import { getLogger } from '#foundation/contract/logging';
import { DesktopShellFlags, MobileNativeHelper } from '#foundation/platform/shell';
import { OsIntegrationService } from '#host/contract/os-integration';
import { dataEventToSignal } from '#ui/frame/contract/signals';
import { osIntegrationSettings } from '../contract/os-integration-settings';
import { SettingsPage } from '../contract/settings-app';
import { SettingDurationComponent } from '../setting-duration.component';
import { SettingMoreComponent } from '../setting-more.component';
import {
  bindRequest,
  bindSetting,
  bindStored,
  bindUserSetting,
  type SettingBinding,
} from '../shared/binding';
import { SettingChoiceComponent } from '../shared/setting-controls.component';
import { SettingTextComponent } from '../shared/setting-text.component';
import { StatusSettingComponent } from '../shared/status-setting.component';

const log = getLogger('ChatStatusSettings');

/** What others see of the user in chats, also while nobody sits at the computer. */
@Component({
  selector: 'chat-status-settings',
  imports: [
    SettingChoiceComponent,
    SettingDurationComponent,
    SettingMoreComponent,
    SettingTextComponent,
    StatusSettingComponent,
  ],
  template: `
    <status-setting
      label="settings.chatStatus"
      [storage]="isLocal.value() ? 'Local' : 'Profile'"
      [binding]="current"
    />
    <setting-more>
      <setting-choice
        label="settings.chatStatus.place"
        hint="settings.chatStatus.place.hint"
        storage="Local"
        [options]="places"
        [binding]="isLocal"
      />
      @if (!profileOnly()) {
        @if (phone) {
          <status-setting
            label="settings.chatStatus.background"
            hint="settings.chatStatus.background.hint"
            storage="Local"
            [binding]="background"
          />
        }
        @if (desktop) {
          <status-setting
            label="settings.chatStatus.idle"
            hint="settings.chatStatus.idle.hint"
            storage="Server"
            [binding]="idle"
          />
          <setting-duration
            label="settings.chatStatus.idleAfter"
            storage="Local"
            unit="minutes"
            [binding]="idleAfter"
          />
          <status-setting
            label="settings.chatStatus.longIdle"
            hint="settings.chatStatus.longIdle.hint"
            storage="Server"
            [binding]="longIdle"
          />
          <setting-duration
            label="settings.chatStatus.longIdleAfter"
            storage="Local"
            unit="minutes"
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
    </setting-more>
  `,
})
export class ChatStatusSettingsComponent {
  protected readonly desktop = DesktopShellFlags.desktopHost;
  protected readonly phone = MobileNativeHelper.mobileNative;
  protected readonly profileOnly = inject(SettingsPage).profileOnly;
  private readonly status = inject(StatusAppService);

  protected readonly current = bindRequest<PresenceStatusMessages>(
    dataEventToSignal(this.status.chatStatus),
    (chosen) => this.status.setChatStatusInternal(chosen),
    { errorKey: 'presence.own.status.failed' },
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
  protected readonly idleAfter = bindIdleTime('osIdleTimeoutMsecs');
  protected readonly longIdleAfter = bindIdleTime('osExtendedIdleTimeoutMsecs');

  protected readonly pushStatuses = (['Online', 'Away', 'Offline'] as const).map((value) => ({
    value: value as UserChatStatus,
    labelKey: `ChatStatus.${value}`,
  }));
  protected readonly push = bindUserSetting('pushChatStatus');
  protected readonly pushMessage = bindUserSetting('pushChatStatusMessage');
}

/** Administrators may have settled for this computer what holds as long as the user chooses nothing. */
function bindIdleTime(name: 'osIdleTimeoutMsecs' | 'osExtendedIdleTimeoutMsecs'): SettingBinding<number> {
  const usual = signal<number | undefined>(undefined);
  inject(OsIntegrationService, { optional: true })
    ?.[`${name}Default`]()
    .then(usual.set, (error) => log.reason(name, error)());
  const stored = bindStored<number | undefined>(osIntegrationSettings[name]);
  return { ...stored, value: computed(() => stored.value() ?? usual()) };
}
