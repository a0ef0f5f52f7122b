import { PushRegistrationQueryContent } from '#api/messages/call-signals';
import type {
  AvailableCallDeviceSettings,
  CallDeviceSettings,
} from '#features/calls/contract/call-control-settings';
import { getWebRtcSipPhones } from '#features/calls/shared/own-phones';
import { EqualityHelper } from '#foundation/contract/equality';
import { DataEventDispatcher, type IDataEvent, type Remover } from '#foundation/contract/events';
import { getLogger } from '#foundation/contract/logging';
import type { PushChatStatus } from '../contract/push-status';
import { brandingOf } from './push-branding';
import type { PushAddress, PushPlatform } from './push-platforms';

export interface RegistrationSurroundings {
  readonly platform: PushPlatform;
  readonly callDeviceSettings: IDataEvent<CallDeviceSettings>;
  readonly availableCallDeviceSettings: IDataEvent<AvailableCallDeviceSettings>;
  readonly phoneShell: boolean;
  readonly connected: IDataEvent<boolean>;
}

/** What a registration says; it goes out again when any of it changes. */
interface Facts {
  readonly address: PushAddress;
  /** Absent when no phone fits, empty when the user calls with something else. */
  readonly deviceIds?: readonly number[];
  readonly chatStatus: PushChatStatus;
}

const log = getLogger('PushRegistration');

/** Tells the server how to wake this phone, for which calls, and which status to show meanwhile. */
export class PushRegistration {
  readonly deviceToken = new DataEventDispatcher<string>();
  private address?: PushAddress;
  private devices?: { readonly deviceIds?: readonly number[] };
  private chatStatus?: PushChatStatus;
  private sent?: Facts;
  private readonly removers: Remover[];

  constructor(private readonly around: RegistrationSurroundings) {
    const updateDevices = () => {
      const own = around.callDeviceSettings.value;
      const available = around.availableCallDeviceSettings.value;
      if (!own || !available) return;
      this.devices = { deviceIds: pushDeviceIds(own, available, around.phoneShell) };
      this.update();
    };
    this.removers = [
      around.callDeviceSettings.on(updateDevices),
      around.availableCallDeviceSettings.on(updateDevices),
      // Sends only what the server has not got yet.
      around.connected.on((connected) => connected && this.update()),
    ];
  }

  /** Once for each login: the server keeps registrations with the user. */
  async newUserLogin(userName: string): Promise<void> {
    try {
      const address = await this.around.platform.address();
      log.i(`The push service reaches this phone, for ${userName}`)();
      this.address = address;
      this.deviceToken.triggerIfChanged(address.deviceToken);
      this.update(true);
    } catch (error) {
      log.reason(`No push notifications for ${userName}`, error)();
    }
  }

  setChatStatus(chatStatus: PushChatStatus): void {
    this.chatStatus = chatStatus;
    this.update();
  }

  update(force = false): void {
    const { address, devices, chatStatus } = this;
    if (!address || !devices || !chatStatus) return;
    const facts: Facts = { address, ...devices, chatStatus };
    if (!force && EqualityHelper.equals(facts, this.sent)) return;
    this.sent = facts;
    this.around.platform.register(toMessage(facts, this.around.platform.pushApp)).catch((error) => {
      log.reason('Push registration with backend', error, { logErrorAsWarn: true })();
      // The next connection tries again; a newer registration may have got through meanwhile.
      if (this.sent === facts) this.sent = undefined;
    });
  }

  destroy(): void {
    for (const remove of this.removers) remove();
  }
}

/** The phones that pushes are for. */
export function pushDeviceIds(
  settings: Pick<CallDeviceSettings, 'type' | 'webRtcEnabledSipPhones'>,
  available: Pick<AvailableCallDeviceSettings, 'webRtcSipPhones'>,
  phoneShell: boolean,
): readonly number[] | undefined {
  if (settings.type !== 'WebRTC') return [];
  const phones = getWebRtcSipPhones(settings, available, { phoneShell, onlyAppDevices: true });
  return phones.length ? phones.map(({ id }) => id) : undefined;
}

function toMessage({ address, deviceIds, chatStatus }: Facts, pushService: string) {
  return PushRegistrationQueryContent.of({
    pushService,
    branding: brandingOf(address.topicDomain),
    standardPushUrl: address.standardPushUrl,
    voipPushUrl: address.voipPushUrl,
    pushStatus: chatStatus.status,
    pushStatusMessage: chatStatus.message,
    pushMissedCallsDnd: chatStatus.missedCallsOnDnd,
    deviceIds: deviceIds && [...deviceIds],
    pushMfaCodes: true,
    androidSupportsMissedCallDataNotification: true,
    localChatStatus: chatStatus.local,
  });
}
