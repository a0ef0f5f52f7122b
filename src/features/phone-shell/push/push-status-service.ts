import type { ApiClientService } from '#api/contract/api-client';
import type { Clock } from '#foundation/clock';
import { DataEventDispatcher, type Remover } from '#foundation/contract/events';
import { onPageEnd } from '#foundation/contract/helpers';
import { getLogger } from '#foundation/contract/logging';
import { UserInteractionDetector } from '#ui/frame/contract/user-interaction';
import type { AppBridge } from '../bridge/app-bridge';
import { appInSight } from '../contract/in-sight';
import {
  appStatuses,
  isInSight,
  type NativeAppStatus,
  NativePushStatusService,
  type PushChatStatus,
} from '../contract/push-status';
import type { PushRegistration } from './push-registration';

export interface PushSurroundings {
  readonly app: Pick<AppBridge, 'appStatus' | 'pushPingReceived'>;
  readonly api: Pick<
    ApiClientService,
    'suspend' | 'resume' | 'forceRecheck' | 'onConnectionStatus' | 'onLoginChanged'
  >;
  readonly registration: PushRegistration;
  readonly clock: Clock;
  /** The shell has taken over the connection to the server. */
  readonly shellConnects: () => boolean;
}

/** Short looks at another app cost no connection. */
const suspendTimeoutMsecs = 1000;
const log = getLogger('NativePushStatusService');

const isApiActive = (status: NativeAppStatus | undefined) =>
  status === 'Foreground' || status === 'Background' || status === 'BackgroundCall';

/** Puts the connection to sleep with the app, as phones stop sleeping pages without a word. */
export class NativePushStatusServiceImpl extends NativePushStatusService {
  readonly appStatus: DataEventDispatcher<NativeAppStatus | undefined>;
  readonly devicePushToken: DataEventDispatcher<string>;
  readonly silenceNotificationTones = new DataEventDispatcher(true);

  private readonly recheckingConnection = new DataEventDispatcher(false);
  private previousStatus?: NativeAppStatus;
  private apiActive = true;
  private suspended = false;
  private cancelSuspension?: () => void;
  private sawInteraction = false;
  private readonly removers: Remover[];

  constructor(
    private readonly around: PushSurroundings,
    firstStatus?: NativeAppStatus,
    ...ends: readonly Remover[]
  ) {
    super();
    this.appStatus = new DataEventDispatcher<NativeAppStatus | undefined>(firstStatus);
    this.devicePushToken = around.registration.deviceToken;
    this.removers = [
      ...ends,
      around.app.appStatus.on((status) => this.follow(status)),
      around.app.pushPingReceived.on(() => {
        log.i('push ping received, reregistering')();
        around.registration.update(true);
      }),
    ];
  }

  destroy(): void {
    this.cancelSuspension?.();
    for (const remove of this.removers) remove();
    this.around.registration.destroy();
  }

  async awaitApiRecheck(): Promise<void> {
    const { api } = this.around;
    log.d('awaitApiRecheck waiting for foreground/processing')();
    await this.appStatus.awaitChecked(isApiActive);
    log.d('awaitApiRecheck waiting for !rechecking')();
    await this.recheckingConnection.awaitValue(false);
    log.d('awaitApiRecheck waiting for online && !suspended')();
    await api.onConnectionStatus.awaitChecked(({ online, suspended }) => online && !suspended);
    log.d('awaitApiRecheck waiting for authenticated')();
    await api.onLoginChanged.awaitValue('Authenticated');
    log.d('awaitApiRecheck waiting for done')();
  }

  setPushChatStatusSettings(settings: PushChatStatus): void {
    this.around.registration.setChatStatus(settings);
  }

  isOverrideChatStatusWithPush(): boolean {
    return !isInSight(this.appStatus.value);
  }

  private follow(reported: NativeAppStatus): void {
    if (!appStatuses.includes(reported)) {
      log.e(`AppStatus ${reported} is not valid, allowed are :${appStatuses.join(', ')}`)();
      return;
    }
    if (reported === 'Terminated') {
      this.appStatus.trigger(undefined);
      onPageEnd.trigger();
      return;
    }
    const status = reported === 'Suspending' ? 'Suspended' : reported;
    if (status === 'Foreground' && !this.sawInteraction) {
      this.sawInteraction = true;
      UserInteractionDetector.triggerInteractionTookPlace();
    }
    if (status === this.previousStatus) {
      const checks = status === 'Foreground' || status === 'BackgroundCall';
      log.i(`Received same app status again: ${status}${checks ? ' force rechecking' : ''}`)();
      if (checks) this.forceRecheck();
    } else {
      this.previousStatus = status;
      this.checkApiSuspension(status);
    }
    this.appStatus.trigger(status);
    appInSight.triggerIfChanged(isInSight(status));
  }

  private checkApiSuspension(status: NativeAppStatus): void {
    if (this.around.shellConnects()) return;
    const active = isApiActive(status);
    if (active === this.apiActive) {
      log.d(`The connection stays as it is: ${status}`)();
      return;
    }
    log.i(`The connection is to be ${active ? 'active' : 'inactive'}: ${status}`)();
    this.apiActive = active;
    this.cancelSuspension?.();
    this.cancelSuspension = undefined;
    if (active) this.resume();
    else this.cancelSuspension = this.around.clock.after(suspendTimeoutMsecs, () => this.suspend());
  }

  private suspend(): void {
    this.cancelSuspension = undefined;
    log.i('Suspending api connection')();
    this.suspended = true;
    this.recheckingConnection.triggerIfChanged(false);
    this.around.api.suspend('native app status');
  }

  private resume(): void {
    if (!this.suspended) {
      log.i('Force recheck api connection after reactivate without suspend')();
      this.forceRecheck();
      return;
    }
    this.suspended = false;
    log.i('Resuming api connection after suspend')();
    this.recheckingConnection.triggerIfChanged(false);
    this.around.api.resume();
  }

  private forceRecheck(): void {
    const { api } = this.around;
    const first = !this.recheckingConnection.value;
    this.recheckingConnection.triggerIfChanged(true);
    const end = () => first && this.recheckingConnection.triggerIfChanged(false);
    api.forceRecheck().then(end, end);
  }
}
