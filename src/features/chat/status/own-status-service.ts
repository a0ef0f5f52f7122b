import type { LoginService } from '#api/contract/login';
import type { PresencePresenceStatus } from '#api/messages/presence';
import { PresenceStatusMapper } from '#features/people/contract/chat-status';
import type { PhoneStatus, PresenceService, RingingStatus } from '#features/people/contract/presence';
import {
  type ChatStatus,
  getMessageForStatus,
  noStatusMessages,
  type PresenceStatusMessages,
} from '#features/people/contract/status-messages';
import type { NativePushStatusService } from '#features/phone-shell/contract/push-status';
import { EqualityHelper } from '#foundation/contract/equality';
import { RejectionReason } from '#foundation/contract/errors';
import { DataEventDispatcher, type IDataEvent, type Remover } from '#foundation/contract/events';
import { getLogger } from '#foundation/contract/logging';
import type { OsIntegrationService } from '#host/contract/os-integration';
import type { NotificationService } from '#ui/frame/contract/notifications';
import type { SettingsStoreService, StoredSetting, StoreLocation } from '#ui/frame/contract/settings-store';
import type { ChatService } from '../contract/chat';
import { StatusAppService } from '../contract/own-status';

interface Surroundings {
  readonly store: Pick<SettingsStoreService, 'dataEvent'>;
  readonly chat: Pick<ChatService, 'setOwnPresenceStatus' | 'overrideOwnPresenceStatus'>;
  readonly login: Pick<LoginService, 'user'>;
  readonly presence?: Pick<PresenceService, 'onOwnGlobalPersonPresence'>;
  readonly notifications: Pick<NotificationService, 'publishError'>;
  readonly os?: Pick<OsIntegrationService, 'osIdleState' | 'osDoNotDisturbMode'>;
  /** In the app of a phone. */
  readonly push?: Pick<NativePushStatusService, 'appStatus' | 'isOverrideChatStatusWithPush'>;
  /** One window tells the server; the others only change the settings. */
  readonly sends: boolean;
}

type Messages = StoredSetting<PresenceStatusMessages>;

const log = getLogger('StatusAppService');
const away: PresenceStatusMessages = { ...noStatusMessages, status: 'Away' };
/** Nobody can choose this one. */
const neverChosen: PresenceStatusMessages = { ...noStatusMessages, status: 'Unknown' };

export class StatusAppServiceImpl extends StatusAppService {
  readonly serverChatStatusSetting: Messages;
  readonly localChatStatusSetting: Messages;
  readonly useLocalChatStatusSetting: StoredSetting<boolean>;
  readonly idleChatStatusSetting: Messages;
  readonly extendedIdleChatStatusSetting: Messages;
  readonly pushChatStatusSetting: Messages;
  readonly chatStatus = new DataEventDispatcher<PresenceStatusMessages>();
  readonly currentPhoneStatus = new DataEventDispatcher<PhoneStatus>('Unknown');
  readonly currentRingingStatus = new DataEventDispatcher<RingingStatus | undefined>();
  private readonly removers: Remover[] = [];
  private readonly settings: StoredSetting<never>[] = [];
  /** What was chosen here and may not be stored yet. */
  private readonly onTheirWay = new Set<PresenceStatusMessages>();

  constructor(private readonly around: Surroundings) {
    super();
    this.serverChatStatusSetting = this.setting('chatStatus', 'ServerProfile', neverChosen);
    this.localChatStatusSetting = this.setting('localChatStatus', 'Local', neverChosen);
    this.useLocalChatStatusSetting = this.setting('useLocalChatStatus', 'Local', false);
    this.idleChatStatusSetting = this.setting('idleChatStatus', 'Server', away);
    this.extendedIdleChatStatusSetting = this.setting('extendedIdleChatStatus', 'Server', away);
    this.pushChatStatusSetting = this.setting('pushChatStatus', 'Local', away);

    const chosen = [this.serverChatStatusSetting, this.localChatStatusSetting];
    for (const setting of [...chosen, this.useLocalChatStatusSetting] as IDataEvent<unknown>[]) {
      this.removers.push(setting.on(() => this.updateChatStatus()));
    }
    const stop = around.presence?.onOwnGlobalPersonPresence.on(({ simplePhoneStatus, ringingStatus }) => {
      this.currentPhoneStatus.trigger(simplePhoneStatus);
      this.currentRingingStatus.trigger(ringingStatus);
    });
    if (stop) this.removers.push(stop);
    if (around.sends) this.follow();
  }

  destroy(): void {
    for (const remove of this.removers) remove();
    for (const setting of this.settings) setting.destroy();
  }

  private setting<T>(key: string, storeLocation: StoreLocation, defaultValue: T): StoredSetting<T> {
    const setting = this.around.store.dataEvent<T>({ key, storeLocation, defaultValue });
    this.settings.push(setting as never);
    return setting;
  }

  getDefaultIdleChatStatus = () => away;
  getDefaultExtendedIdleChatStatus = () => away;
  getDefaultPushChatStatus = () => away;

  private get inForce(): Messages {
    return this.useLocalChatStatusSetting.value ? this.localChatStatusSetting : this.serverChatStatusSetting;
  }

  private updateChatStatus(): void {
    const { value, triggered } = this.inForce;
    if (triggered && value.status !== 'Unknown') this.chatStatus.triggerIfChanged(value);
  }

  getMessageForStatus(status: ChatStatus): string {
    return getMessageForStatus(this.inForce.value, status);
  }

  async setChatStatusInternal(status: PresenceStatusMessages): Promise<void> {
    const { inForce, onTheirWay } = this;
    onTheirWay.add(status);
    const known = [inForce.value, ...onTheirWay];
    try {
      await inForce.update((stored) => {
        const isKnown = known.some((one) => one.status === 'Unknown' || EqualityHelper.equals(one, stored));
        if (isKnown) return status;
        // Somebody without a line has gone on with another device.
        throw RejectionReason.from(undefined, { titleKey: 'presence.own.status.newer' });
      });
    } catch (error) {
      log.reason('Set chat status', error)();
      // Whoever asks for it says so where it was chosen.
      throw error;
    } finally {
      onTheirWay.delete(status);
    }
  }

  /** Tells the server what the user has chosen, and what takes its place while nobody is there. */
  private follow(): void {
    const { os, push, chat, login } = this.around;
    // The first one is what was chosen long ago.
    let isNews = false;
    let told: PresencePresenceStatus | undefined;
    this.removers.push(
      this.chatStatus.on((chosen) => {
        const status = presenceOf(chosen);
        // Words for another status are nobody's business yet.
        if (EqualityHelper.equals(status, told)) return;
        told = status;
        void this.send(status, isNews).then((isSent) => {
          if (!isSent && told === status) told = undefined;
        });
        isNews = true;
      }),
    );
    const override = () => {
      const status = this.getPresenceStatusOverrideForIdle();
      chat.overrideOwnPresenceStatus(status).catch((error) => log.reason('Status while idle', error)());
    };
    const states = os
      ? [os.osIdleState, os.osDoNotDisturbMode, this.idleChatStatusSetting]
      : push && [push.appStatus, this.pushChatStatusSetting];
    for (const state of (states ?? []) as IDataEvent<unknown>[]) this.removers.push(state.on(override));
    void login.user
      .awaitChecked((user) => !!user?.userChatId)
      .then(() =>
        Promise.all([this.serverChatStatusSetting, this.localChatStatusSetting].map(beOnlineAtFirst)),
      );
  }

  private async send(status: PresencePresenceStatus, isNews: boolean): Promise<boolean> {
    try {
      await this.around.chat.setOwnPresenceStatus(status);
      return true;
    } catch (error) {
      log.reason(`Setting chat status ${status.status} for own presence`, error)();
      if (isNews) this.around.notifications.publishError(error, { key: 'presence.own.status.failed' });
      return false;
    }
  }

  getPresenceStatusOverrideForIdle(): PresencePresenceStatus | undefined {
    const { os, push } = this.around;
    const idle = os?.osIdleState.value;
    const setting =
      idle === 'ExtendedIdle' || idle === 'Locked'
        ? this.extendedIdleChatStatusSetting
        : idle === 'Idle' || os?.osDoNotDisturbMode.value
          ? this.idleChatStatusSetting
          : push?.isOverrideChatStatusWithPush()
            ? this.pushChatStatusSetting
            : undefined;
    if (!setting) return undefined;
    const { value } = setting;
    return PresenceStatusMapper.presenceStatus(value.status, getMessageForStatus(value, value.status));
  }
}

function presenceOf(chosen: PresenceStatusMessages): PresencePresenceStatus {
  const status = chosen.status || 'Online';
  const message = getMessageForStatus(chosen, status);
  // Older versions have stored the word.
  return PresenceStatusMapper.presenceStatus(status, message === 'undefined' ? '' : message);
}

/** Somebody who has never chosen a status is available. Only the setting's place knows that, however slow it is. */
async function beOnlineAtFirst(setting: Messages): Promise<void> {
  await setting.awaitTriggered();
  const { value } = setting;
  if (value.status !== 'Unknown') return;
  try {
    await setting.set({ ...value, status: 'Online' });
  } catch (error) {
    log.reason('The first status cannot be stored', error)();
  }
}
