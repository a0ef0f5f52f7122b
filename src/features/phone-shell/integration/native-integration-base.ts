import { untracked } from '@angular/core';
import type { ApiClientService } from '#api/contract/api-client';
import type { LoginService } from '#api/contract/login';
import type { ResolvedMfaNotification } from '#api/messages/login-flow';
import type { AudioNotificationSettingsService } from '#features/calls/contract/sound-settings';
import type { ChatService } from '#features/chat/contract/chat';
import type { AvatarInfoService } from '#features/people/contract/avatar-info';
import type { RecentChatsList, RecentChatsService } from '#features/people/contract/recents';
import type { MediaStreamType } from '#features/webrtc/contract/media';
import type { Clock } from '#foundation/clock';
import { EqualityHelper } from '#foundation/contract/equality';
import { EventDispatcher, type IDataEvent, type IEvent, type Remover } from '#foundation/contract/events';
import { getLogger } from '#foundation/contract/logging';
import type { LayoutManager } from '#ui/frame/contract/layout';
import type { Insets } from '#ui/frame/contract/view-port';
import type { AppBridge, SwipeGesture } from '../bridge/app-bridge';
import type { CallBridge } from '../bridge/call-bridge';
import type { PushBridge } from '../bridge/push-bridge';
import { NativeIntegrationService, type ShellUpload } from '../contract/native-integration';
import type { NativeAppStatus } from '../contract/push-status';
import { CallListSender } from './call-list';
import { type ShellColors, shellColors } from './color-scheme';
import { onNewLogin } from './new-logins';
import { recentContacts } from './recent-contacts';
import { ScreenEvents, type ScreenSurroundings } from './screen-events';
import { type CallSurroundings, ShellCalls } from './shell-calls';

export interface IntegrationSurroundings {
  readonly app: AppBridge;
  readonly push: PushBridge;
  readonly call: CallSurroundings;
  readonly screens: ScreenSurroundings;
  readonly api: Pick<ApiClientService, 'onConnectionStatus' | 'baseUrl'>;
  readonly login: Pick<LoginService, 'user' | 'onLogout'>;
  readonly layout: LayoutManager;
  readonly setSafeAreaInsets: (insets: Insets) => void;
  readonly menu: { open(): Promise<unknown>; close(): void };
  /** What the phone's back key does. */
  readonly goBack: () => void;
  readonly clock: Clock;

  readonly recentChats: RecentChatsService;
  readonly avatars: AvatarInfoService;
  readonly chat: Pick<ChatService, 'onMarkRead'>;
  /** What the phone's own icon shows. */
  readonly waiting: IDataEvent<number>;
  readonly onMfaResolved: IEvent<ResolvedMfaNotification>;
  readonly sounds: Pick<AudioNotificationSettingsService, 'audioNotificationSettings'>;
  readonly dark: IDataEvent<boolean>;
  /** The call that fills a small screen has pictures of several people. */
  readonly showsConference: () => boolean;
  readonly appStatus: IDataEvent<NativeAppStatus | undefined>;
}

const log = getLogger('NativeIntegrationService');

/** What the shells of all phones have in common. */
export abstract class NativeIntegrationServiceBase extends NativeIntegrationService {
  readonly onUploadProgress;
  readonly onUploadFinished;
  private readonly resumed = new EventDispatcher();
  readonly onAppResumed = this.resumed.expose();

  private readonly calls: ShellCalls;
  private readonly callList: CallListSender;
  private readonly screens: ScreenEvents;
  private lastColors?: ShellColors;
  private startedFor = false;
  private lastLogin?: string;
  private readonly removers: Remover[] = [];

  constructor(protected readonly around: IntegrationSurroundings) {
    super();
    const { app, call, screens, clock } = around;
    this.onUploadProgress = app.uploadProgress;
    this.onUploadFinished = app.uploadFinished;
    this.calls = new ShellCalls(call);
    this.callList = new CallListSender(call.bridge, clock);
    this.screens = new ScreenEvents(screens);
  }

  /** Begins to listen; some events come at once, so nothing of this can happen while the service is being made. */
  start(): void {
    const { app, push, call, api, layout } = this.around;
    this.addEnd(
      onNewLogin(api, (userName) => this.handleLogin(userName)),
      app.onOpenAppLink.on((url) => this.startFor(this.screens.appLink(url))),
      app.onSharedMediaFiles.on((media) => this.startFor(this.screens.share(media))),
      app.openActiveCalls.on(() => void this.screens.showCalls()),
      push.pushNotificationActionChatMessage.on((action) => this.startFor(this.screens.chatAction(action))),
      push.pushNotificationActionMfa.on((action) => void this.screens.mfaAction(action)),
      push.pushNotificationActionMissedCall.on((id) => this.startFor(this.screens.missedCallAction(id))),
      call.bridge.initiateCallEvent.on((wanted) => {
        this.calls.initiateWanted(wanted).catch((error) => log.reason('Call from the phone', error)());
      }),
      this.calls.follow(),
      layout.onCenterAppRefChange.on(() => this.updateColorScheme()),
      this.followAppStatus(),
    );
    this.tellPhone(call.bridge);
  }

  destroy(): void {
    this.callList.stop();
    for (const remove of this.removers) remove();
  }

  protected addEnd(...removers: readonly Remover[]): void {
    this.removers.push(...removers);
  }

  // What differs between a phone and a browser that plays one.
  protected get acceptedSwipeGestures(): readonly SwipeGesture[] {
    return [];
  }
  protected newUserLogin(_userName: string): void {}

  wantsToOpenStartupApps(): boolean {
    return this.startedFor;
  }

  startFileUpload(upload: ShellUpload): void {
    this.around.app.startFileUpload(upload);
  }

  hangupCall(callId: string, reason: string): Promise<boolean> {
    return this.calls.hangup(callId, reason);
  }

  initiateCall(number: string, type?: MediaStreamType, callScreenCallId?: string): Promise<boolean> {
    return this.calls.initiate(number, type, callScreenCallId);
  }

  /** Each setting becomes a part of the page's address. */
  reloadWithSettings(settings: Readonly<Record<string, boolean>>): void {
    const url = new URL(location.href);
    for (const [name, on] of Object.entries(settings)) url.searchParams.set(name, `${!!on}`);
    location.assign(url);
  }

  openLoginOtherDeviceDialog(loginUuid: string): Promise<void> {
    return this.screens.letOtherDeviceIn(loginUuid);
  }

  updateColorScheme(): void {
    const { layout, dark, showsConference, app } = this.around;
    const colors = untracked(() =>
      shellColors({
        dark: !!dark.value,
        preferences: layout.centerAppRef()?.layoutingPreferences(),
        conferenceOnSmallScreen: layout.smallLayout() && showsConference(),
      }),
    );
    if (EqualityHelper.equals(colors, this.lastColors)) return;
    this.lastColors = colors;
    log.i('Colours of the phone', colors)();
    app.setColorScheme(colors.darkMode, colors.statusBarColor, colors.windowBackgroundColor);
  }

  private handleLogin(userName: string): void {
    const { app, goBack } = this.around;
    if (!this.lastLogin) {
      log.i('initialize native service')();
      this.addEnd(app.onBackPressed.on(goBack));
      if (this.acceptedSwipeGestures.length) {
        this.addEnd(app.onSwipeGesture.on((gesture) => this.handleSwipe(gesture)));
      }
    } else log.i('new user login')();
    this.lastLogin = userName;
    if (this.acceptedSwipeGestures.length) {
      app.setAcceptedSwipeGestures({ swipeGestures: this.acceptedSwipeGestures });
    }
    this.newUserLogin(userName);
  }

  private handleSwipe({ numFingers, swipeDirection }: SwipeGesture): void {
    log.i(`Swipe ${swipeDirection} with ${numFingers} fingers`)();
    if (numFingers !== 2) return;
    if (swipeDirection === 'Down') void this.around.menu.open();
    else this.around.menu.close();
  }

  private startFor(done: Promise<unknown>): void {
    // Once the window stands, nothing is to be brought back any more.
    this.startedFor = !this.around.layout.onFullyLoaded.value;
    void done;
  }

  private followAppStatus(): Remover {
    let inSight = true;
    return this.around.appStatus.on((status) => {
      const returns = status === 'Foreground' && !inSight;
      inSight = status === 'Foreground';
      if (returns) this.resumed.trigger();
    });
  }

  /** Keeps the phone informed of what it shows in places of its own. */
  private tellPhone(bridge: CallBridge): void {
    const { call, recentChats, chat, waiting, push, onMfaResolved, sounds, dark } = this.around;
    this.addEnd(
      call.calls.ownActiveCalls.on((list) => {
        this.callList.enqueue(list);
        this.updateColorScheme();
      }),
      recentChats.onRecentChats.on((chats) => void this.tellContacts(chats)),
      chat.onMarkRead.on(({ jid }) => push.dismissNotifications({ jid })),
      waiting.on((count) => this.updateBadgeCount(count)),
      onMfaResolved.on(({ insecureUuid }) => {
        if (insecureUuid) push.dismissNotifications({ insecureUuid });
      }),
      sounds.audioNotificationSettings.on(({ ringToneFile: file, ringToneVolumePercent: volumePercent }) =>
        bridge.setRinging({ file, volumePercent }),
      ),
      dark.on(() => this.updateColorScheme()),
    );
  }

  private async tellContacts(chats: RecentChatsList): Promise<void> {
    const { avatars, login, app } = this.around;
    try {
      const contacts = await recentContacts(chats, avatars, login.user.value?.userChatId);
      if (contacts) app.setRecentContacts(contacts);
    } catch (error) {
      log.reason('Recent contacts', error)();
    }
  }
}
