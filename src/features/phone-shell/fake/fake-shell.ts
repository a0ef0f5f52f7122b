import {
  DataEventDispatcher,
  EventDispatcher,
  SettableDataEventDispatcher,
} from '#foundation/contract/events';
import { createIpcServer } from '#foundation/contract/messaging';
import type { Insets } from '#ui/frame/contract/view-port';
import {
  type AppBridge,
  appBridgeDescription,
  type PinchGesture,
  type SharedMedia,
  type SwipeGesture,
  type ThirdPartyLoginEnd,
} from '../bridge/app-bridge';
import { type CallBridge, callBridgeDescription, type WantedCall } from '../bridge/call-bridge';
import {
  type ChatAction,
  logBridgeDescription,
  type MfaAction,
  type PushBridge,
  type PushTokens,
  pushBridgeDescription,
} from '../bridge/push-bridge';
import { createShellLine } from '../bridge/shell-line';
import { webRtcBridgeDescription } from '../bridge/web-rtc-bridge';
import type { UploadFinished, UploadProgressed } from '../contract/native-integration';
import type { NativeAppStatus } from '../contract/push-status';
import { FakeWebRtc } from './fake-web-rtc';

/** The page may still be loading when something happens, so the shell keeps it until somebody listens. */
const kept = <T = void>() => new EventDispatcher<T>({ bufferEvents: true });

/** What the page has asked of the shell, by the name of the member. */
type Asked = { readonly member: string; readonly args: readonly unknown[] };

/** The app of a phone as far as our page can tell, for tests and developers. It keeps what the page tells it. */
export class FakeShell {
  readonly asked: Asked[] = [];
  private readonly note =
    (member: string) =>
    (...args: unknown[]) =>
      void this.asked.push({ member, args });
  private readonly answer =
    <T = void>(member: string, value?: T) =>
    async (...args: unknown[]) => {
      this.asked.push({ member, args });
      return value as T;
    };

  readonly app = {
    appStatus: kept<NativeAppStatus>(),
    pushPingReceived: kept(),
    onBackPressed: kept(),
    onOpenAppLink: kept<string>(),
    onSharedMediaFiles: kept<SharedMedia | undefined>(),
    openActiveCalls: kept(),
    onManagedDeployConfigLoaded: kept<{ readonly defaultBaseUrl?: string }>(),
    safeAreaInsets: kept<Required<Insets>>(),
    setColorScheme: this.note('setColorScheme'),
    setRecentContacts: this.note('setRecentContacts'),
    setAcceptedSwipeGestures: this.note('setAcceptedSwipeGestures'),
    onSwipeGesture: kept<SwipeGesture>(),
    setAcceptedPinchGestures: this.note('setAcceptedPinchGestures'),
    onPinchGesture: kept<PinchGesture>(),
    startFileUpload: this.note('startFileUpload'),
    uploadProgress: kept<UploadProgressed>(),
    uploadFinished: kept<UploadFinished>(),
    logout: this.answer('logout'),
    openThirdPartyLoginWindow: this.answer('openThirdPartyLoginWindow'),
    thirdPartyLoginResult: kept<ThirdPartyLoginEnd>(),
    openErrorReportWindow: this.answer('openErrorReportWindow'),
    setBadgeCount: this.note('setBadgeCount'),
    debugAction: this.answer('debugAction', 'done'),
    useOsCallIntegration: new SettableDataEventDispatcher<boolean>(undefined, true, false),
    clipboardReadText: this.answer('clipboardReadText', ''),
    clipboardReadImage: this.answer('clipboardReadImage', ''),
  } satisfies AppBridge;

  readonly calls = {
    updateCallList: this.note('updateCallList'),
    closeCallScreenCall: this.answer('closeCallScreenCall'),
    initiateCallEvent: kept<WantedCall>(),
    callAnswered: kept<{ callId: string; video: boolean }>(),
    callEnded: kept<{ callId: string }>(),
    callRejected: kept<{ callId: string }>(),
    callMute: kept<{ callId: string; mute: boolean }>(),
    callHold: kept<{ callId: string; hold: boolean }>(),
    callGrouped: kept<{ callId: string; otherCallId: string }>(),
    callUngrouped: kept<{ callId: string }>(),
    dtmfEntered: kept<{ callId: string; digits: string }>(),
    beforeOpenCall: this.answer('beforeOpenCall'),
    playDialTone: this.note('playDialTone'),
    setRinging: this.note('setRinging'),
  } satisfies CallBridge;

  readonly push = {
    pushRegistrationStatus: new DataEventDispatcher<PushTokens>({
      deviceToken: 'device-1',
      topicDomain: 'example.orvane.phone',
    }),
    register: this.answer('register'),
    pushNotificationActionChatMessage: kept<ChatAction>(),
    pushNotificationActionMfa: kept<MfaAction>(),
    pushNotificationActionMissedCall: kept<string | undefined>(),
    dismissNotifications: this.note('dismissNotifications'),
  } satisfies PushBridge;

  readonly logged: string[] = [];

  constructor(page: typeof globalThis) {
    const ends = page as unknown as {
      nativeAndroid: { postMessage(text: string): void };
      onShellMessage(text: string): void;
    };
    const line = createShellLine(
      (text) => ends.onShellMessage(text),
      (callback) => {
        ends.nativeAndroid = { postMessage: callback };
      },
    );
    createIpcServer(line, this.app, appBridgeDescription);
    createIpcServer(line, this.calls, callBridgeDescription);
    createIpcServer(line, this.push, pushBridgeDescription);
    const log = { log: (_: string, text: string) => void this.logged.push(text) };
    createIpcServer(line, log, logBridgeDescription);
    createIpcServer(line, new FakeWebRtc(), webRtcBridgeDescription);
    this.app.appStatus.trigger('Foreground');
  }

  /** What the page has last told or asked under this name. */
  last(member: string): readonly unknown[] | undefined {
    return this.asked.findLast((asked) => asked.member === member)?.args;
  }
}
