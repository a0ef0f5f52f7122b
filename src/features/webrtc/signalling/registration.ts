import { merge, type Observable, retry, type Subscription, take, tap, timer } from 'rxjs';
import type { WebRtcClientService } from '#api/clients/functions';
import { ApiClientError } from '#api/contract/api-client-error';
import {
  type CallSignal,
  CallSubscribeQueryContent,
  CallSubscribeResponse,
  GuestCallSubscribeQueryContent,
  GuestCallSubscribeResponse,
} from '#api/messages/call-signals';
import { EqualityHelper } from '#foundation/contract/equality';
import { DataEventDispatcher, type IDataEvent } from '#foundation/contract/events';
import { getLogger } from '#foundation/contract/logging';
import type { UserMediaDevices } from '../contract/media';
import type { CallRegistration, WebRtcServerStatus, WebRtcSettingsInfo } from '../contract/webrtc';
import { type ServerSupport, settingsInfo } from './settings-info';

export interface RegistrationOptions {
  readonly client: WebRtcClientService;
  readonly userMediaDevices: IDataEvent<UserMediaDevices>;
  /** Some hosts bring a phone of their own. */
  readonly phoneAllowed: boolean;
  onSignal(signal: CallSignal): void;
}

type News = CallSubscribeResponse | GuestCallSubscribeResponse | CallSignal;

/** Twice as long after each refusal, as nobody can be called meanwhile. */
const firstPause = 5000;
const longestPause = 60_000;

const log = getLogger('WebRtcRegistration');

/** Keeps this client known to the server as a phone, and tells what it may do as one. */
export class Registration {
  readonly loginId = new DataEventDispatcher<string>();
  readonly registeredDeviceIds = new DataEventDispatcher<readonly number[]>([]);
  readonly serverStatus = new DataEventDispatcher<WebRtcServerStatus>('Unknown');
  readonly settings: DataEventDispatcher<WebRtcSettingsInfo>;
  /** Guests have one device, which the server made for them. */
  guestDeviceId?: string;

  private current?: CallRegistration;
  /** How the others see the guest. */
  private guest?: string;
  private support: ServerSupport = {};
  private checking = false;
  private refusals = 0;
  private nextCheck?: Subscription;
  private subscription?: Subscription;
  private readonly forgetDevices: () => void;

  constructor(private readonly options: RegistrationOptions) {
    this.settings = new DataEventDispatcher(this.settingsInfo());
    this.forgetDevices = options.userMediaDevices.on(() => this.updateSettingsInfo());
  }

  get autoAnswerAllowed(): boolean {
    return this.current?.autoAnswerAllowed ?? false;
  }

  /** What isn't given stays; false when nothing changes. */
  register(wanted: CallRegistration): boolean {
    // A guest has no other phone, whatever the settings would like to register.
    if (this.guest !== undefined) return false;
    const registration = { video: true, data: true, autoAnswerAllowed: false, ...this.current, ...wanted };
    if (EqualityHelper.equals(registration, this.current)) return false;
    this.current = registration;
    const content = CallSubscribeQueryContent.of({
      userAgent: navigator.userAgent,
      registerForDeviceIds: [...registration.deviceIds],
      registerForVideo: registration.video,
      registerForData: registration.data,
      ...videoCodecs(),
      registerForStreamDescriptorUpdates: true,
      guaranteedResponseToSdp: true,
      registerForAppDevices: true,
    });
    this.follow(() => this.options.client.observeRequestCalls(content));
    return true;
  }

  /** False when the guest is known already; `serverStatus` tells whether the server lets him in. */
  registerGuest(displayName: string): boolean {
    if (this.guest === displayName && this.serverStatus.value === 'Ready') return false;
    this.guest = displayName;
    this.serverStatus.trigger('Unknown');
    this.current = { deviceIds: [], video: true, autoAnswerAllowed: false, data: true };
    const content = GuestCallSubscribeQueryContent.of({
      userAgent: navigator.userAgent,
      displayName,
      ...videoCodecs(),
    });
    this.follow(() => this.options.client.observeRequestGuestCalls(content));
    return true;
  }

  /** Asks without becoming a phone. */
  async checkServer(): Promise<void> {
    if (this.support.webrtcServerSupport !== undefined || this.checking) return;
    this.checking = true;
    const content = CallSubscribeQueryContent.of({
      userAgent: navigator.userAgent,
      registerForVideo: true,
      registerForData: true,
    });
    try {
      this.take(await this.options.client.requestCalls(content));
    } catch (error) {
      this.fail(error);
    } finally {
      this.checking = false;
    }
    // Without an answer, the user would never be offered this client to phone with.
    if (this.support.webrtcServerSupport === undefined)
      this.nextCheck = this.later()
        .pipe(take(1))
        .subscribe(() => void this.checkServer());
  }

  destroy(): void {
    this.forgetDevices();
    this.nextCheck?.unsubscribe();
    this.subscription?.unsubscribe();
  }

  private follow(subscribe: () => Observable<News>): void {
    const former = this.subscription;
    this.subscription = this.options.client.api
      .permanentSubscription(subscribe)
      .pipe(tap({ error: (error) => this.fail(error) }), retry({ delay: () => this.later() }))
      .subscribe((news) => this.take(news));
    // Afterwards, so that no signal finds nobody at home.
    former?.unsubscribe();
  }

  /** When the server may think otherwise. */
  private later(): Observable<unknown> {
    const pause = Math.min(firstPause * 2 ** this.refusals++, longestPause);
    return merge(this.options.client.api.onNewConnectionReady.observe(), timer(pause));
  }

  private take(news: News): void {
    this.refusals = 0;
    if (news instanceof CallSubscribeResponse) this.takeSupport(news);
    else if (news instanceof GuestCallSubscribeResponse) {
      this.guestDeviceId = news.registeredDeviceId;
      this.support = { webrtcServerSupport: true, supportsVideo: true, supportsVideoAndScreen: true };
      this.updateSettingsInfo();
      if (news.loginId) this.loginId.trigger(news.loginId);
      this.serverStatus.trigger('Ready');
    } else this.options.onSignal(news);
  }

  private takeSupport(response: CallSubscribeResponse): void {
    const { supported, devices, videoAllowed, videoAndScreenAllowed, loginId } = response;
    const { registeredDeviceIds = [] } = response;
    if (loginId) this.loginId.trigger(loginId);
    this.registeredDeviceIds.triggerIfChanged(registeredDeviceIds.filter((id) => id !== undefined));
    this.support = supported
      ? {
          webrtcServerSupport: true,
          webrtcSipPhonesAvailable: true,
          availableDevices: devices ?? this.support.availableDevices,
          supportsVideo: videoAllowed,
          supportsVideoAndScreen: videoAndScreenAllowed,
        }
      : { webrtcServerSupport: false, webrtcSipPhonesAvailable: false };
    this.serverStatus.trigger(supported ? 'Ready' : 'NotSupported');
    this.updateSettingsInfo();
  }

  private fail(error: unknown): void {
    if (error instanceof ApiClientError && error.type === 'Disconnect') {
      log.i('The line was lost')();
    } else if (error instanceof ApiClientError && error.firstResponse?.content === 'No sipphones') {
      log.i('This user has no phone here')();
      this.support = { webrtcServerSupport: false, webrtcSipPhonesAvailable: false };
      this.serverStatus.trigger('NoSipPhones');
      this.updateSettingsInfo();
    } else {
      log.reason('Registration', error)();
      // Nobody calls a guest, who misses nothing.
      this.serverStatus.trigger(this.guest === undefined ? 'Error' : 'NotSupported');
    }
  }

  private updateSettingsInfo(): void {
    this.settings.triggerIfChanged(this.settingsInfo());
  }

  private settingsInfo(): WebRtcSettingsInfo {
    const { userMediaDevices, phoneAllowed } = this.options;
    const registered = this.registeredDeviceIds.value ?? [];
    return settingsInfo(this.support, userMediaDevices.value, registered, phoneAllowed);
  }
}

/** None in a browser that cannot carry calls. */
function videoCodecs() {
  const { RTCRtpSender: sender, RTCRtpReceiver: receiver } = globalThis as Partial<typeof globalThis>;
  const names = (...sides: (typeof sender | typeof receiver)[]) => {
    const codecs = sides.flatMap((side) => side?.getCapabilities('video')?.codecs ?? []);
    return [...new Set(codecs.map(({ mimeType }) => mimeType.replace('video/', '')))].join(',');
  };
  return {
    videoCodecSupport: names(sender, receiver),
    videoCodecSupportSend: names(sender),
    videoCodecSupportRecv: names(receiver),
  };
}
