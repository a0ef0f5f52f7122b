import { DestroyRef, Injector, inject } from '@angular/core';
import { CallClientService, WebRtcClientService } from '../../../api/clients/functions';
import { ApiClientService } from '../../../api/contract/api-client';
import { LoginService } from '../../../api/contract/login';
import { DndUpdate } from '../../../api/messages/call-actions';
import { systemClock } from '../../../foundation/clock';
import { EmbeddedInfo, PlatformInfo } from '../../../foundation/contract/client';
import { getLogger } from '../../../foundation/contract/logging';
import { TranslateService } from '../../../foundation/contract/texts';
import { type DesktopCapturer, WindowHelper } from '../../../foundation/contract/windows';
import { globalConfigurationFlag } from '../../../foundation/platform/flags';
import { MobileNativeHelper } from '../../../foundation/platform/shell';
import { AddressbookEntry } from '../../../host/contract/addressbooks';
import { OsIntegrationService } from '../../../host/contract/os-integration';
import { RemoteControlService } from '../../../host/contract/remote-control';
import { WindowManagementService } from '../../../host/contract/windows';
import { CachingLocalAddressbookService } from '../../addressbooks/contract/number-owners';
import { createCallControl } from '../../calls/call-control';
import { AudioDeviceConfigService } from '../../calls/contract/audio-device-config';
import {
  CallControlSettingsService,
  callControlSettingsDescription,
} from '../../calls/contract/call-control-settings';
import { CallInitiationHelper, OneClickCallService } from '../../calls/contract/call-initiation';
import { CallControlService, callControlDescription } from '../../calls/contract/calls';
import { AudioNotificationService } from '../../calls/contract/ring-tones';
import { AudioNotificationSettingsService } from '../../calls/contract/sound-settings';
import { CallControlSettingsServiceImpl } from '../../calls/devices/call-control-settings-service';
import type { FindNumberOwner } from '../../calls/model/party';
import { playTone } from '../../calls/placing/dtmf-tone';
import { AudioNotificationSettingsServiceImpl } from '../../calls/sounds/sound-settings-service';
import { ChatService } from '../../chat/contract/chat';
import { NotificationSettingsService } from '../../notifications/contract/notification-settings';
import { NotificationService } from '../../notifications/contract/notifications';
import { EntityDisplayService } from '../../people/contract/entity-display';
import { callBridge, createBridge } from '../../phone-shell/bridge/bridges';
import { MobileAppMediaService } from '../../phone-shell/integration/mobile-app-media';
import {
  CallMediaServiceBridge,
  callMediaBridgeDescription,
} from '../../phone-shell/services/call-media-service-bridge';
import { nativeCallControllerDescription } from '../../phone-shell/services/native-call-controller';
import {
  callControlSettingsBridgeDescription,
  shareCallSettings,
} from '../../phone-shell/services/native-call-settings';
import { shellCarriesCalls, usesNativeService } from '../../phone-shell/services/native-services';
import {
  UserMediaServiceBridge,
  userMediaBridgeDescription,
} from '../../phone-shell/services/user-media-service-bridge';
import { openPermissions } from '../../settings/contract/apps';
import { SettingsStoreService } from '../../settings/contract/settings-store';
import { VoipSettingsInfoService } from '../../settings/contract/voip-settings';
import { VoipSettingsUpdateService } from '../../settings/contract/voip-settings-update';
import { ActiveCallServiceImpl } from '../../webrtc/active-call/active-call-service';
import { ActiveCallService, activeCallDescription } from '../../webrtc/contract/active-call';
import { CallMediaService, UserMediaService } from '../../webrtc/contract/media';
import { RingToneService, ringToneDescription } from '../../webrtc/contract/ring-tones';
import { WebRtcCallControllerService } from '../../webrtc/contract/webrtc';
import { audioContext, wakeAudio } from '../../webrtc/media/audio-context';
import { createMedia } from '../../webrtc/media/create-media';
import { MessageSound } from '../../webrtc/playback/message-sound';
import { AudioNotificationServiceImpl, RingToneServiceImpl } from '../../webrtc/playback/ring-tones';
import { chooseDesktopMedia } from '../../webrtc/screen-choice/choose-desktop-media';
import { WebRtcCallControllerServiceImpl } from '../../webrtc/signalling/controller';
import { lastKnownCalls } from '../../webrtc/signalling/last-known-calls';
import { returnQuicklyDuringCalls } from '../../webrtc/signalling/quick-return';
import { AccessCheckerService } from '../contract/access-checker';
import { LayoutManager } from '../contract/layout';
import { type PlacementTable, place, sessionSeats } from '../contract/placement';
import { RightsService } from '../contract/rights';
import { onPageEnd } from './page-end';

const log = getLogger('CallServices');

/** On phones, calls are heard through the phone itself. */
const phone = MobileNativeHelper.mobileNative ? new MobileAppMediaService(callBridge()) : undefined;

/** Everything that phones in the one window where calls run; its parts need each other, so they are made together. */
class CallServices {
  private readonly injector = inject(Injector);
  private readonly features = inject(AccessCheckerService);
  /** Absent in browsers. */
  private readonly system = inject(OsIntegrationService, { optional: true }) ?? undefined;
  private readonly displays = inject(EntityDisplayService);
  private readonly notificationSettings = inject(NotificationSettingsService);
  private readonly notifications = inject(NotificationService);
  private readonly updates = inject(VoipSettingsUpdateService);
  private readonly voipSettings = inject(VoipSettingsInfoService);
  readonly settings = new CallControlSettingsServiceImpl({
    store: inject(SettingsStoreService),
    voipSettings: this.voipSettings,
    rights: inject(RightsService),
    login: inject(LoginService),
    clock: systemClock,
  });

  private readonly publishError = (key: string, args: readonly string[]) =>
    void this.notifications.publishError(undefined, { key, args });

  readonly media = createMedia({
    clock: systemClock,
    callDeviceSettings: this.settings.callDeviceSettings,
    audioNotificationSettings: inject(AudioNotificationSettingsService).audioNotificationSettings,
    systemAccess: PlatformInfo.isMac() ? this.system : undefined,
    chooseDesktopMedia: globalThis.hostApi && (() => this.chooseSource(hostApi!.desktopCapturer)),
    publishError: this.publishError,
    player: phone,
    createUserMedia: usesNativeService('userMediaService', this.features)
      ? (devices) => new UserMediaServiceBridge(createBridge(userMediaBridgeDescription), devices)
      : undefined,
  });
  readonly controller: WebRtcCallControllerService = shellCarriesCalls(this.features)
    ? controllerOfShell(inject(SettingsStoreService))
    : new WebRtcCallControllerServiceImpl({
        client: new WebRtcClientService(inject(ApiClientService)),
        clock: systemClock,
        userMedia: this.media.userMedia,
        callMedia: this.media.callMedia,
        userMediaDevices: this.media.mediaDevices.devices,
        pointer: inject(RemoteControlService, { optional: true }) ?? undefined,
        phoneAllowed: EmbeddedInfo.embeddedType !== 'Teams',
        urgent: this.features.isEnabled({ name: 'useDscpEF' }),
        recordAndDownloadTestFileEnabled: globalConfigurationFlag('recordAndDownloadTestFile', false),
        lastKnownCalls: inject(SettingsStoreService).dataEvent(lastKnownCalls),
        beforeOpenCall: phone && ((call, video) => phone.beforeOpenCall(call, video)),
        publishError: this.publishError,
      });
  /** Whoever carries the calls has their pictures. */
  readonly callMedia = shellCarriesCalls(this.features)
    ? new CallMediaServiceBridge(createBridge(callMediaBridgeDescription))
    : this.media.callMedia;
  readonly control = createCallControl({
    clock: systemClock,
    login: inject(LoginService),
    rights: inject(RightsService),
    texts: inject(TranslateService),
    notifications: this.notifications,
    client: new CallClientService(inject(ApiClientService)),
    controller: this.controller,
    userMedia: this.media.userMedia,
    settings: this.settings,
    voipSettings: this.voipSettings.voipSettingsInfo,
    callSettings: this.voipSettings.callSettings,
    autoAnswer: () => ({
      prescribed: this.system?.externalAppConfigParsed.value?.autoAnswerAllowed,
      phoneShell: MobileNativeHelper.mobileNative,
    }),
    ringing: { tones: inject(AudioNotificationService), isQuiet: () => this.isQuiet() },
    findNumberOwner: localNumberOwners(),
    displays: this.displays,
    // Phones let the user hear the tones that they send.
    playDtmf: phone
      ? undefined
      : (digits) => {
          const speaker = this.settings.callDeviceSettings.value?.audioOutputDevice;
          const endAudio = wakeAudio();
          void playTone(digits, audioContext(), speaker).finally(endAudio);
        },
    initAudio: async () => audioContext().state !== 'closed',
    setDnd: (newDnd, newMessage) =>
      this.updates.setDnd(DndUpdate.of({ updateType: 'DndOnly', newDnd, newMessage })),
  });

  constructor() {
    this.settings.follow(this.controller.webRtcSettings);
    if (usesNativeService('callControlSettingsService', this.features)) {
      const bridge = createBridge(callControlSettingsBridgeDescription);
      inject(DestroyRef).onDestroy(shareCallSettings(bridge, this.settings));
    }
    this.controller.checkServerSettings();
    onPageEnd.on(() => this.hangUpAll());
    returnQuicklyDuringCalls(inject(ApiClientService), this.controller.calls, systemClock);
    if (WindowHelper.inWindow('Browser') && !PlatformInfo.isMobile()) {
      log.reason('Ask for the microphone', this.askForMicrophone())();
    }
  }

  /** The far end would otherwise listen to silence until the server misses this client; what rings may ring elsewhere. */
  private hangUpAll(): void {
    for (const { webrtcCallId, outbound, localOpenTime } of this.controller.calls.value ?? []) {
      if (outbound || localOpenTime) void this.controller.hangup(webrtcCallId, 'The window is closed');
    }
  }

  /** The question comes to the window that has the call. */
  private async chooseSource(capturer: DesktopCapturer): Promise<void> {
    await chooseDesktopMedia({
      capturer,
      layout: this.injector.get(LayoutManager),
      showWindow: () => this.injector.get(WindowManagementService).showCallWindow(true, 'choose a screen'),
    });
  }

  /** The system was told not to disturb, and the user wants that to hold for calls, too. */
  private isQuiet(): boolean {
    const { notificationsDuringOsDndAudible: audible } = this.notificationSettings;
    return !!this.system?.osDoNotDisturbMode.value && !audible.value;
  }

  /** Whoever has no phone in the browser is not asked. */
  private async askForMicrophone(): Promise<void> {
    await this.settings.availableCallDeviceSettings.awaitChecked(({ deviceTypes }) =>
      deviceTypes.includes('WebRTC'),
    );
    await this.media.mediaDevices.checkAndAskBrowserMicPermission();
  }
}

/** The calls that error reports ask for are those of the phone then. */
function controllerOfShell(store: SettingsStoreService): WebRtcCallControllerService {
  const controller = createBridge(nativeCallControllerDescription);
  const known = store.dataEvent(lastKnownCalls);
  const keep = (calls: typeof known.value) =>
    known.set(calls).catch((error) => log.reason('Reset last known WebRTC calls', error)());
  void keep([]);
  controller.lastKnownWebRtcCallsIpc.on(keep);
  return controller;
}

/** Gives callers the names that they have in the address books of this computer. */
function localNumberOwners(): FindNumberOwner | undefined {
  const owners = inject(CachingLocalAddressbookService, { optional: true });
  const user = inject(RightsService).onUser;
  return owners
    ? (number, onLoaded) => {
        const found = owners.findByNumberCached(number, onLoaded);
        return (
          found && {
            ...found,
            displayName: AddressbookEntry.getDisplayName(
              found.entry,
              user.value?.settings?.sortPersonsByLastName,
            ),
            imageUrl: AddressbookEntry.thumbnailDataUrl(found.entry),
          }
        );
      }
    : undefined;
}

export const callTable: PlacementTable = [
  place({ key: CallServices, seats: sessionSeats.callServices, create: () => new CallServices() }),
  place({
    key: UserMediaService,
    seats: sessionSeats.userMedia,
    create: () => inject(CallServices).media.userMedia,
  }),
  place({
    key: CallMediaService,
    seats: sessionSeats.callMedia,
    create: () => inject(CallServices).callMedia,
  }),
  place({
    key: WebRtcCallControllerService,
    seats: sessionSeats.webRtcCallController,
    create: () => inject(CallServices).controller,
  }),
  place({
    key: CallControlSettingsService,
    seats: sessionSeats.callControlSettings,
    description: callControlSettingsDescription,
    create: () => inject(CallServices).settings,
  }),
  place({
    key: CallControlService,
    seats: sessionSeats.callControl,
    description: callControlDescription,
    create: () => inject(CallServices).control,
  }),
  place({
    key: ActiveCallService,
    seats: sessionSeats.activeCall,
    description: activeCallDescription,
    create: () =>
      new ActiveCallServiceImpl(
        inject(WebRtcCallControllerService),
        inject(CallControlService),
        inject(CallMediaService),
      ),
  }),
  place({
    key: CallInitiationHelper,
    seats: sessionSeats.callInitiation,
    create: () => {
      const injector = inject(Injector);
      const showPermissions = () => void openPermissions(injector.get(LayoutManager));
      const [calls, notifications] = [inject(CallControlService), inject(NotificationService)];
      return new CallInitiationHelper(calls, notifications, systemClock, showPermissions);
    },
  }),
  place({
    key: OneClickCallService,
    seats: sessionSeats.oneClickCall,
    create: () =>
      new OneClickCallService(
        inject(SettingsStoreService),
        inject(AudioDeviceConfigService).configsCustom,
        inject(RightsService),
      ),
  }),
  place({
    key: AudioNotificationSettingsService,
    seats: sessionSeats.soundSettings,
    create: () =>
      new AudioNotificationSettingsServiceImpl({
        store: inject(SettingsStoreService),
        login: inject(LoginService),
        externalConfig: inject(OsIntegrationService, { optional: true })?.externalAppConfigParsed,
      }),
  }),
  place({
    key: RingToneService,
    seats: sessionSeats.ringTones,
    description: ringToneDescription,
    create: () => {
      const settings = inject(AudioNotificationSettingsService).audioNotificationSettings;
      const tones = new RingToneServiceImpl(settings);
      const { onGlobalUnreadMessageCount } = inject(ChatService);
      const messages = new MessageSound({ settings, clock: systemClock, isInCall: () => tones.callOpen });
      // Phones tell of messages by themselves.
      if (!phone) {
        inject(DestroyRef).onDestroy(
          onGlobalUnreadMessageCount.on((count) => messages.updateUnreadMessagesCount(count)),
        );
      }
      return tones;
    },
  }),
  place({
    key: AudioNotificationService,
    seats: sessionSeats.audioNotifications,
    create: () => new AudioNotificationServiceImpl(inject(RingToneService)),
  }),
];
