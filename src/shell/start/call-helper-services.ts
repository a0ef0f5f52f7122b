import { Injector, inject } from '@angular/core';
import { ContactClientService, RouteClientService } from '#api/clients/entities';
import { ApiClientService } from '#api/contract/api-client';
import {
  AudioDeviceConfigService,
  audioDeviceConfigDescription,
} from '#features/calls/contract/audio-device-config';
import { CallControlSettingsService } from '#features/calls/contract/call-control-settings';
import { CallInitiationHelper } from '#features/calls/contract/call-initiation';
import { CallControlService } from '#features/calls/contract/calls';
import { HeadsetControlService, headsetControlDescription } from '#features/calls/contract/headset-control';
import {
  OpenActiveCallsService,
  PickedCall,
  pickedCallDescription,
} from '#features/calls/contract/open-active-calls';
import { QuickdialService } from '#features/calls/contract/quick-dial';
import { AudioDeviceConfigServiceImpl } from '#features/calls/devices/audio-device-config-service';
import { HeadsetControlServiceImpl } from '#features/calls/headset/headset-control-service';
import { OpenActiveCallsServiceImpl } from '#features/calls/opening/open-active-calls-service';
import { QuickDialNumbers } from '#features/calls/placing/quick-dial-numbers';
import { QuickdialServiceImpl } from '#features/calls/placing/quick-dial-service';
import { createHeadsetIntegration } from '#features/headsets/create-headset-integration';
import { UnifiedSettingsService } from '#features/settings/contract/settings-app';
import { VoipSettingsInfoService } from '#features/settings/contract/voip-settings';
import { VoipSettingsUpdateService } from '#features/settings/contract/voip-settings-update';
import { TeamPhones } from '#features/settings/shared/team-phones';
import { CallMediaService } from '#features/webrtc/contract/media';
import { systemClock } from '#foundation/clock';
import { environment } from '#foundation/contract/client';
import { SettableDataEventDispatcher } from '#foundation/contract/events';
import { type AppWindow, WindowHelper } from '#foundation/contract/windows';
import { MobileNativeHelper } from '#foundation/platform/shell';
import { HeadsetIntegrationService } from '#host/contract/headsets';
import { OsIntegrationService } from '#host/contract/os-integration';
import { WindowManagementService } from '#host/contract/windows';
import { AccessCheckerService } from '#ui/frame/contract/access-checker';
import { AppSettingsService } from '#ui/frame/contract/app-settings';
import { EntityDisplayService } from '#ui/frame/contract/entity-display';
import { HotkeyService } from '#ui/frame/contract/hotkeys';
import { LayoutManager } from '#ui/frame/contract/layout';
import { NotificationService } from '#ui/frame/contract/notifications';
import { RightsService } from '#ui/frame/contract/rights';
import { SettingsStoreService } from '#ui/frame/contract/settings-store';
import { TypeRegistryService } from '#ui/frame/contract/type-registry';
import { UiModeService } from '#ui/frame/contract/ui-mode';
import { isGuest } from '../contract/guest';
import { type PlacementTable, place, sessionSeats } from '../contract/placement';
import { AppReceiver } from '../windows/open-app-in-window';
import { injectTalkSeen } from './notification-services';

function audioSurroundings() {
  if (isGuest()) return 'Guest';
  return MobileNativeHelper.mobileNative ? 'PhoneShell' : 'Usual';
}

function audioSettingsOpener(): () => void {
  const injector = inject(Injector);
  return () => void injector.get(UnifiedSettingsService, null)?.open('audioVideoDevices');
}

/** What makes phoning comfortable, around the calls themselves. */
export const callHelperTable: PlacementTable = [
  place({
    key: HeadsetIntegrationService,
    seats: sessionSeats.headsetIntegration,
    create: createHeadsetIntegration,
  }),
  place({
    key: AudioDeviceConfigService,
    seats: sessionSeats.audioDeviceConfig,
    description: audioDeviceConfigDescription,
    create: () =>
      new AudioDeviceConfigServiceImpl({
        surroundings: audioSurroundings(),
        store: inject(SettingsStoreService),
        settings: inject(CallControlSettingsService),
        calls: inject(CallControlService),
        notifications: inject(NotificationService),
        features: inject(AccessCheckerService),
        openSettings: audioSettingsOpener(),
        headsets: inject(HeadsetIntegrationService, { optional: true }) ?? undefined,
      }),
  }),
  place({
    key: HeadsetControlService,
    seats: sessionSeats.headsetControl,
    description: headsetControlDescription,
    create: () =>
      new HeadsetControlServiceImpl({
        clock: systemClock,
        calls: inject(CallControlService),
        media: inject(CallMediaService),
        settings: inject(CallControlSettingsService),
        audioConfigs: inject(AudioDeviceConfigService),
        initiation: inject(CallInitiationHelper),
        notifications: inject(NotificationService),
        headsets: inject(HeadsetIntegrationService, { optional: true }) ?? undefined,
      }),
  }),
  place({
    key: OpenActiveCallsService,
    seats: sessionSeats.openActiveCalls,
    create: () => {
      const mainWindow = WindowHelper.inWindow('Tq') ? null : inject(AppReceiver, { optional: true });
      return new OpenActiveCallsServiceImpl({
        window: WindowHelper.windowType as AppWindow,
        layout: inject(LayoutManager),
        types: inject(TypeRegistryService),
        appSettings: inject(AppSettingsService),
        uiMode: inject(UiModeService),
        deviceSettings: inject(CallControlSettingsService),
        calls: inject(CallControlService),
        audioConfigs: inject(AudioDeviceConfigService),
        windows: inject(WindowManagementService, { optional: true }) ?? undefined,
        openInMainWindow: mainWindow
          ? (appId) => mainWindow.openApp(appId, appId, undefined, 'Center')
          : undefined,
        media: inject(CallMediaService, { optional: true }) ?? undefined,
        isTalkSeen: injectTalkSeen(),
        externalConfig: inject(OsIntegrationService, { optional: true })?.externalAppConfigParsed,
      });
    },
  }),
  place({
    key: PickedCall,
    seats: sessionSeats.pickedCall,
    description: pickedCallDescription,
    create: () => ({ callId: new SettableDataEventDispatcher<string>() }),
  }),
  place({
    key: QuickdialService,
    seats: sessionSeats.quickdial,
    create: () => {
      const api = inject(ApiClientService);
      const displays = inject(EntityDisplayService);
      const maxAgeMsecs = environment.production ? 60_000 : 1000;
      return new QuickdialServiceImpl({
        rights: inject(RightsService),
        hotkeys: inject(HotkeyService),
        numbers: new QuickDialNumbers(
          new ContactClientService(api),
          new RouteClientService(api),
          maxAgeMsecs,
        ),
        initiation: inject(CallInitiationHelper),
        calls: inject(CallControlService),
        voipSettings: inject(VoipSettingsInfoService),
        updates: inject(VoipSettingsUpdateService),
        phones: new TeamPhones(),
        nameOfTeam: (id) => displays.get('Team', id)?.fullDisplay ?? `${id}`,
        notifications: inject(NotificationService),
        clock: systemClock,
      });
    },
  }),
];
