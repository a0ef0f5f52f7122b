import type { Clock } from '#foundation/clock';
import { DataEventDispatcher, type IDataEvent, type Remover } from '#foundation/contract/events';
import { getLogger } from '#foundation/contract/logging';
import { type CallNotificationOption, callNotificationOptions } from '#host/contract/external-app-config';
import {
  type OsIntegrationService,
  type OsNotificationMode,
  osNotificationModes,
} from '#host/contract/os-integration';
import type { SettingsStoreService, StoredSetting } from '#ui/frame/contract/settings-store';
import { NotificationSettingsService } from '../contract/notification-settings';

const defaultNotificationMode: OsNotificationMode = 'NotificationWindowMainScreenTopRight';

/** A second screen may be away for a moment, as while its cable is changed. */
const missingScreenMsecs = 15_000;

const log = getLogger('NotificationSettings');

/** Older versions may have stored a place that no longer exists. */
const fixMode = (stored: unknown): OsNotificationMode =>
  osNotificationModes.find((mode) => mode === stored) ?? defaultNotificationMode;

export interface SettingsSurroundings {
  readonly store: Pick<SettingsStoreService, 'dataEvent'>;
  readonly clock: Clock;
  /** Absent in browsers. */
  readonly host?: Pick<
    OsIntegrationService,
    'availableOsNotificationModes' | 'osNotificationMode' | 'externalAppConfigParsed'
  >;
  /** One window alone hands the user's choice to the host. */
  readonly tellsHost: boolean;
}

export class NotificationSettingsServiceImpl extends NotificationSettingsService {
  readonly internalCallNotifications;
  readonly internalChatEnabled;
  readonly internalOnlineOfflineEnabled;
  readonly externalNotifications;
  readonly externalCallNotifications;
  readonly externalChatEnabled;
  readonly externalOnlineOfflineEnabled;
  readonly externalAutoUpdateEnabled;
  readonly externalNotificationMode;
  readonly notificationsDuringOsDnd;
  readonly notificationsDuringOsDndAudible;
  readonly useFocusForMarkRead;
  readonly forcedCallNotifications: IDataEvent<CallNotificationOption | undefined>;

  private readonly ends: Remover[] = [];
  private stopWaiting?: () => void;

  constructor(private readonly around: SettingsSurroundings) {
    super();
    const { host, tellsHost } = around;
    this.internalCallNotifications = this.setting<CallNotificationOption>('internal.calls', 'All');
    this.internalChatEnabled = this.setting('internal.chat', true);
    this.internalOnlineOfflineEnabled = this.setting('internal.onlineOffline', false);
    // A browser first has to ask for the permission.
    this.externalNotifications = this.setting('external', !!host);
    this.externalCallNotifications = this.setting<CallNotificationOption>('external.calls', 'Incoming');
    this.externalChatEnabled = this.setting('external.chat', true);
    this.externalOnlineOfflineEnabled = this.setting('external.onlineOffline', false);
    this.externalAutoUpdateEnabled = this.setting('external.autoUpdate', true);
    this.externalNotificationMode = this.setting('external.mode', defaultNotificationMode, fixMode);
    this.notificationsDuringOsDnd = this.setting('duringOsDnd', false);
    this.notificationsDuringOsDndAudible = this.setting('duringOsDnd.audible', false);
    this.useFocusForMarkRead = this.setting('useFocusForMarkRead', true);

    const forced = new DataEventDispatcher<CallNotificationOption | undefined>();
    this.forcedCallNotifications = forced;
    if (!host) return;
    this.ends.push(
      // Somebody has written the configuration by hand.
      host.externalAppConfigParsed.on(({ callNotification }) =>
        forced.trigger(callNotificationOptions.find((option) => option === callNotification)),
      ),
    );
    if (!tellsHost) return;
    this.ends.push(
      this.externalNotificationMode.on((mode) => void this.setNotificationMode(mode)),
      host.availableOsNotificationModes.on(() => this.fixNoLongerExistingNotificationModes()),
    );
  }

  destroy(): void {
    this.stopWaiting?.();
    for (const end of this.ends) end();
  }

  private setting<T>(name: string, defaultValue: T, fromJson?: (json: unknown) => T): StoredSetting<T> {
    const key = `notifications.${name}`;
    const setting = this.around.store.dataEvent<T>({ key, storeLocation: 'Local', defaultValue, fromJson });
    this.ends.push(() => setting.destroy());
    return setting;
  }

  private async setNotificationMode(mode: OsNotificationMode): Promise<void> {
    try {
      const accepted = await this.around.host?.osNotificationMode.set(mode);
      if (accepted !== mode) log.e(`The host shows notifications as ${accepted} instead of ${mode}`)();
    } catch (error) {
      log.reason(`Show notifications as ${mode}`, error)();
    }
    this.fixNoLongerExistingNotificationModes();
  }

  private fixNoLongerExistingNotificationModes(): void {
    this.stopWaiting?.();
    this.stopWaiting = undefined;
    if (!this.isModeMissing()) return;
    this.stopWaiting = this.around.clock.after(missingScreenMsecs, () => {
      if (!this.isModeMissing()) return;
      log.i(`${this.externalNotificationMode.value} is no longer possible`)();
      log.reason('Reset the mode', this.externalNotificationMode.set(defaultNotificationMode))();
    });
  }

  private isModeMissing(): boolean {
    const available = this.around.host?.availableOsNotificationModes.value ?? [];
    return available.length > 0 && !available.includes(this.externalNotificationMode.value);
  }
}
