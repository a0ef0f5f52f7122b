import { DestroyRef, Injector, inject } from '@angular/core';
import { CallClientService, WebRtcClientService } from '#api/clients/functions';
import { ApiClientService } from '#api/contract/api-client';
import { LoginService } from '#api/contract/login';
import { DndUpdate } from '#api/messages/call-actions';
import { CachingLocalAddressbookService } from '#features/addressbooks/contract/number-owners';
import { createCallControl } from '#features/calls/call-control';
import { AudioDeviceConfigService } from '#features/calls/contract/audio-device-config';
import {
  CallControlSettingsService,
  callControlSettingsDescription,
} from '#features/calls/contract/call-control-settings';
import { CallInitiationHelper, OneClickCallService } from '#features/calls/contract/call-initiation';
import { CallControlService, callControlDescription } from '#features/calls/contract/calls';
import { NumberContextHelper } from '#features/calls/contract/number-context';
import { AudioNotificationService } from '#features/calls/contract/ring-tones';
import { AudioNotificationSettingsService } from '#features/calls/contract/sound-settings';
import { CallControlSettingsServiceImpl } from '#features/calls/devices/call-control-settings-service';
import type { FindNumberOwner } from '#features/calls/model/party';
import { carriedCall } from '#features/calls/phone/carried-call';
import { playTone } from '#features/calls/placing/dtmf-tone';
import { partyPresenter } from '#features/calls/shared/names-of-parties';
import { AudioNotificationSettingsServiceImpl } from '#features/calls/sounds/sound-settings-service';
import { NotificationSettingsService } from '#features/notifications/contract/notification-settings';
import { typeEnabled } from '#features/notifications/display/selection';
import { silence } from '#features/notifications/display/wishes';
import { callBridge, createBridge } from '#features/phone-shell/bridge/bridges';
import { MobileAppMediaService } from '#features/phone-shell/integration/mobile-app-media';
import {
  CallMediaServiceBridge,
  callMediaBridgeDescription,
} from '#features/phone-shell/services/call-media-service-bridge';
import { nativeCallControllerDescription } from '#features/phone-shell/services/native-call-controller';
import {
  callControlSettingsBridgeDescription,
  shareCallSettings,
} from '#features/phone-shell/services/native-call-settings';
import { shellCarriesCalls, usesNativeService } from '#features/phone-shell/services/native-services';
import {
  UserMediaServiceBridge,
  userMediaBridgeDescription,
} from '#features/phone-shell/services/user-media-service-bridge';
import { openPermissions } from '#features/settings/contract/apps';
import { VoipSettingsInfoService } from '#features/settings/contract/voip-settings';
import { VoipSettingsUpdateService } from '#features/settings/contract/voip-settings-update';
import { updatesOfLines } from '#features/settings/shared/dnd-changes';
import { quietLines } from '#features/settings/shared/quiet-lines';
import { ActiveCallServiceImpl } from '#features/webrtc/active-call/active-call-service';
import { ActiveCallService, activeCallDescription } from '#features/webrtc/contract/active-call';
import { CallMediaService, UserMediaService } from '#features/webrtc/contract/media';
import { RingToneService, ringToneDescription } from '#features/webrtc/contract/ring-tones';
import { WebRtcCallControllerService } from '#features/webrtc/contract/webrtc';
import { audioContext, wakeAudio } from '#features/webrtc/media/audio-context';
import { createMedia } from '#features/webrtc/media/create-media';
import { MessageSound } from '#features/webrtc/playback/message-sound';
import { AudioNotificationServiceImpl, RingToneServiceImpl } from '#features/webrtc/playback/ring-tones';
import { chooseDesktopMedia } from '#features/webrtc/screen-choice/choose-desktop-media';
import { WebRtcCallControllerServiceImpl } from '#features/webrtc/signalling/controller';
import { lastKnownCalls } from '#features/webrtc/signalling/last-known-calls';
import { returnQuicklyDuringCalls } from '#features/webrtc/signalling/quick-return';
import { systemClock } from '#foundation/clock';
import { EmbeddedInfo, PlatformInfo } from '#foundation/contract/client';
import { onPageEnd } from '#foundation/contract/helpers';
import { getLogger } from '#foundation/contract/logging';
import { TranslateService } from '#foundation/contract/texts';
import { type DesktopCapturer, WindowHelper } from '#foundation/contract/windows';
import { globalConfigurationFlag } from '#foundation/platform/flags';
import { MobileNativeHelper } from '#foundation/platform/shell';
import { AddressbookEntry } from '#host/contract/addressbooks';
import { OsIntegrationService } from '#host/contract/os-integration';
import { RemoteControlService } from '#host/contract/remote-control';
import { WindowManagementService } from '#host/contract/windows';
import { AccessCheckerService } from '#ui/frame/contract/access-checker';
import { EntityDisplayService } from '#ui/frame/contract/entity-display';
import { LayoutManager } from '#ui/frame/contract/layout';
import type { AppNotification } from '#ui/frame/contract/notification';
import { NotificationService } from '#ui/frame/contract/notifications';
import { RightsService } from '#ui/frame/contract/rights';
import { injectSetting, SettingsStoreService } from '#ui/frame/contract/settings-store';
import { isGuest } from '../contract/guest';
import { type PlacementTable, place, sessionSeats } from '../contract/placement';
import { LastUsedTab } from './last-used-tab';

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
    void this.notifications.publishError(undefined, { key, args }, undefined, [key, ...args].join(' '));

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
        lastKnownCalls: injectSetting(lastKnownCalls),
        beforeOpenCall: phone && ((call, video) => phone.beforeOpenCall(call, video)),
        publishError: this.publishError,
        askToStopCamera: (run) =>
          this.notifications.publishNotification({
            id: 'stopCamera',
            type: 'Info',
            iconCssClass: 'icon-video',
            lines: [{ key: 'webrtc.stopCamera.title' }],
            buttons: [{ messageKey: 'webrtc.stopCamera', run }],
          }),
      });
  /** Whoever carries the calls has their pictures. */
  readonly callMedia = shellCarriesCalls(this.features)
    ? new CallMediaServiceBridge(createBridge(callMediaBridgeDescription))
    : this.media.callMedia;
  readonly presentParty = partyPresenter(inject(TranslateService), isGuest());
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
    carried: WindowHelper.inWindow('Call') ? injectSetting(carriedCall) : undefined,
    share: isGuest() ? undefined : injectSetting,
    autoAnswer: () => ({
      prescribed: this.system?.externalAppConfigParsed.value?.autoAnswerAllowed,
      phoneShell: MobileNativeHelper.mobileNative,
    }),
    ringing: { tones: inject(AudioNotificationService), isQuiet: () => this.isQuiet() },
    findNumberOwner: localNumberOwners(),
    displays: this.displays,
    presentParty: this.presentParty,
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
      this.updates.setDnd(0, (now) => {
        const { dnd, message = '' } = now;
        const isAsWanted = dnd === newDnd && (quietLines(now) === 'All') === newDnd;
        return {
          global: DndUpdate.of({ updateType: 'DndOnly', newDnd, newMessage }),
          // As in the settings; another message changes no line.
          lines:
            isAsWanted && newMessage !== message
              ? undefined
              : updatesOfLines(now.routeSettings ?? [], { dnd: newDnd }),
        };
      }),
  });

  constructor() {
    this.settings.follow(this.controller.webRtcSettings);
    if (usesNativeService('callControlSettingsService', this.features)) {
      const bridge = createBridge(callControlSettingsBridgeDescription);
      inject(DestroyRef).onDestroy(shareCallSettings(bridge, this.settings));
    }
    // A guest learns it with the call.
    if (!isGuest()) this.controller.checkServerSettings();
    // The far end would otherwise listen to silence until the server misses this client.
    inject(DestroyRef).onDestroy(onPageEnd.on(() => void this.control.hangupAll('The window is closed')));
    returnQuicklyDuringCalls(inject(ApiClientService), this.controller.calls, systemClock);
    if (WindowHelper.inWindow('Browser') && !PlatformInfo.isMobile()) {
      log.reason('Ask for the microphone', this.askForMicrophone())();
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
        inject(CallServices).presentParty,
      ),
  }),
  place({
    key: CallInitiationHelper,
    seats: sessionSeats.callInitiation,
    create: () => {
      const injector = inject(Injector);
      const { voipSettingsInfo } = inject(VoipSettingsInfoService);
      return new CallInitiationHelper({
        calls: inject(CallControlService),
        notifications: inject(NotificationService),
        clock: systemClock,
        isEmergency: (number) => NumberContextHelper.mayCallForHelp(number, voipSettingsInfo.value),
        showPermissions: () => void openPermissions(injector.get(LayoutManager)),
      });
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
      const { onChanged } = inject(NotificationService);
      const ofChats = (one: AppNotification) => typeEnabled(one, { ...silence, chat: true });
      const { isThis: isLastUsed } = inject(LastUsedTab);
      const messages = new MessageSound({
        settings,
        clock: systemClock,
        isInCall: () => tones.callOpen,
        isHeardElsewhere: () => !isLastUsed.value,
      });
      // Phones tell of messages by themselves.
      if (!phone) {
        inject(DestroyRef).onDestroy(
          onChanged.on((notifications) => messages.follow(notifications.filter(ofChats))),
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
