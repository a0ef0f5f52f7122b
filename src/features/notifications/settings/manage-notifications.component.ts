import { Component, computed, inject } from '@angular/core';
import { bindRequest, bindSetting } from '#features/settings/shared/binding';
import { SettingComponent } from '#features/settings/shared/setting.component';
import {
  SettingChoiceComponent,
  SettingSwitchComponent,
} from '#features/settings/shared/setting-controls.component';
import type { ISettableDataEvent } from '#foundation/contract/events';
import { getLogger } from '#foundation/contract/logging';
import { TranslateService } from '#foundation/contract/texts';
import type { CallNotificationOption } from '#host/contract/external-app-config';
import {
  OsIntegrationService,
  type OsNotificationMode,
  osNotificationModes,
} from '#host/contract/os-integration';
import { OsNotificationService } from '#host/contract/os-notifications';
import { ExternalNotificationSupport } from '#ui/frame/contract/notification-support';
import { RightsService } from '#ui/frame/contract/rights';
import { dataEventToSignal } from '#ui/frame/contract/signals';
import { TranslatePipe } from '#ui/widgets/translate';
import { NotificationSettingsService } from '../contract/notification-settings';

const log = getLogger('NotificationSettings');

const callOptions = (options: readonly CallNotificationOption[]) =>
  options.map((value) => ({ value, labelKey: `notificationSettings.calls.${value}` }));

/** What is told of, over other programs and in our own windows. */
@Component({
  selector: 'manage-notifications',
  imports: [SettingChoiceComponent, SettingComponent, SettingSwitchComponent, TranslatePipe],
  template: `
    @if (support.externalNotificationSupport) {
      <h4 class="group-head">{{ 'notificationSettings.external' | translate }}</h4>
      <setting-switch
        label="notificationSettings.external.on"
        [binding]="external"
        [disabled]="!!forced()"
      />
      @if (permission() === 'Unknown') {
        <ui-setting label="notificationSettings.permission" [problem]="asking.problem?.()">
          <button
            class="btn"
            type="button"
            [disabled]="asking.processing()"
            (click)="asking.set('Granted')"
          >
            {{ 'notification.native.rerequest' | translate }}
          </button>
        </ui-setting>
      }
      @if (isDenied()) { <p class="caption" role="alert">{{ 'notificationSettings.denied' | translate }}</p> }
      @if (modes().length) {
        <setting-choice label="notificationSettings.mode" [options]="modes()" [binding]="mode" />
      }
      @if (mayChat()) { <setting-switch label="notificationSettings.chat" [binding]="externalChat" /> }
      @if (host) { <setting-switch label="notificationSettings.updates" [binding]="externalUpdates" /> }
      <setting-choice
        label="notificationSettings.calls"
        [options]="externalCallOptions()"
        [binding]="externalCalls"
        [disabled]="!!forced()"
      />
      @if (mayChat()) { <setting-switch label="notificationSettings.onlineOffline" [binding]="externalOnline" /> }
    } @else if (support.browserNotificationSupport) {
      <p>{{ 'notificationSettings.embedded' | translate }}</p>
    }

    <h4 class="group-head">{{ 'notificationSettings.internal' | translate }}</h4>
    @if (mayChat()) { <setting-switch label="notificationSettings.chat" [binding]="internalChat" /> }
    <setting-choice
      label="notificationSettings.calls"
      [options]="allCallOptions"
      [binding]="internalCalls"
      [disabled]="!!forced()"
    />
    @if (mayChat()) { <setting-switch label="notificationSettings.onlineOffline" [binding]="internalOnline" /> }
  `,
  styles: `
    .group-head { margin-block: var(--space-4) var(--space-1); padding-inline: 0; }
    .group-head:first-child { margin-top: 0; }
    .caption { color: var(--danger); }
  `,
})
export class ManageNotificationsComponent {
  protected readonly support = ExternalNotificationSupport;
  protected readonly host = inject(OsIntegrationService, { optional: true });
  private readonly system = inject(OsNotificationService);
  private readonly settings = inject(NotificationSettingsService);
  private readonly texts = inject(TranslateService);
  private readonly rights = dataEventToSignal(inject(RightsService).onRights);

  protected readonly mayChat = computed(() => !!this.rights()?.has('XmppSend'));
  protected readonly forced = dataEventToSignal(this.settings.forcedCallNotifications);
  private readonly stored = dataEventToSignal(this.settings.externalNotifications);
  protected readonly permission = dataEventToSignal(this.system.onOperatingSystemPermission);
  protected readonly asking = bindRequest(this.permission, () => this.system.requestPermission());
  protected readonly isDenied = computed(
    () => !this.host && !!this.stored() && this.permission() === 'Denied',
  );

  protected readonly external = bindRequest(
    computed(() => (this.forced() ? this.forced() !== 'None' : this.stored())),
    async (on: boolean) => {
      // A browser asks only when somebody has just clicked. What they want is stored, whenever they answer.
      const answered = on && !this.host && this.system.requestPermission();
      await this.settings.externalNotifications.set(on);
      await answered;
      if (on) this.showExample();
    },
  );
  protected readonly mode = bindRequest(
    dataEventToSignal(this.settings.externalNotificationMode),
    async (mode: OsNotificationMode) => {
      await this.settings.externalNotificationMode.set(mode);
      if (mode === 'NativeOs') this.showExample();
    },
  );
  protected readonly externalCalls = this.bindCalls(this.settings.externalCallNotifications);
  protected readonly externalChat = bindSetting(this.settings.externalChatEnabled);
  protected readonly externalOnline = bindSetting(this.settings.externalOnlineOfflineEnabled);
  protected readonly externalUpdates = bindSetting(this.settings.externalAutoUpdateEnabled);
  protected readonly internalCalls = this.bindCalls(this.settings.internalCallNotifications);
  protected readonly internalChat = bindSetting(this.settings.internalChatEnabled);
  protected readonly internalOnline = bindSetting(this.settings.internalOnlineOfflineEnabled);

  protected readonly allCallOptions = callOptions(['None', 'Incoming', 'All']);
  /** The system's own notifications can't show a running call. */
  protected readonly externalCallOptions = computed(() =>
    this.mode.value() === 'NativeOs' || !this.host ? callOptions(['None', 'Incoming']) : this.allCallOptions,
  );
  private readonly available = this.host && dataEventToSignal(this.host.availableOsNotificationModes);
  protected readonly modes = computed(() => {
    const offered = (mode: OsNotificationMode) =>
      this.available?.()?.includes(mode) && (mode !== 'NativeOs' || this.externalCalls.value() !== 'All');
    return osNotificationModes
      .filter(offered)
      .map((value) => ({ value, labelKey: `notificationSettings.mode.${value}` }));
  });

  /** Shows what holds, which is not the user's own choice where administrators have settled it. */
  private bindCalls(setting: ISettableDataEvent<CallNotificationOption>) {
    const stored = dataEventToSignal(setting);
    return bindRequest(
      computed(() => this.forced() ?? stored()),
      (option: CallNotificationOption) => setting.set(option),
    );
  }

  /** Whether the system really shows them is seen at once. */
  private showExample(): void {
    const [title, body] = ['os.notification.title', 'os.notification.enabled'].map((key) =>
      this.texts.getTranslation(key),
    ) as [string, string];
    this.system.openNotification({ id: 'none', title, body, expirationMs: 5000 }).then(
      (shown) => shown || log.w('The system does not show notifications')(),
      (error) => log.reason('Show that notifications are on', error)(),
    );
  }
}
