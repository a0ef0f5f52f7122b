import { DestroyRef, inject } from '@angular/core';
import { CallClientService, WebRtcClientService } from '../../../api/clients/functions';
import { ApiClientService, isA } from '../../../api/contract/api-client';
import { QueryBuilder } from '../../../api/contract/envelope';
import { LoginService } from '../../../api/contract/login';
import { CallSettingsResponse, DndUpdate } from '../../../api/messages/call-actions';
import { VoipSettingsInfoRequest, VoipSettingsInfoResponse } from '../../../api/messages/telephony-settings';
import {
  VoipSettingsDndUpdateRequest,
  VoipSettingsUpdateResponse,
} from '../../../api/messages/telephony-settings-updates';
import { systemClock } from '../../../foundation/clock';
import { DataEventDispatcher } from '../../../foundation/contract/events';
import { IpcWrapper } from '../../../foundation/contract/ipc';
import { TranslateService } from '../../../foundation/contract/texts';
import { WindowHelper } from '../../../foundation/contract/windows';
import { MobileNativeHelper } from '../../../foundation/platform/shell';
import { createCallControl } from '../../calls/call-control';
import { CallInitiationHelper } from '../../calls/contract/call-initiation';
import { CallControlService, callControlDescription } from '../../calls/contract/calls';
import { AudioNotificationService } from '../../calls/contract/ring-tones';
import { StandardDevices } from '../../calls/phone/standard-devices';
import { RingTonePlayer } from '../../calls/ringing/ring-tone-player';
import { RemoteRingTones, serveRingTones } from '../../calls/ringing/ring-tone-windows';
import { NotificationService } from '../../notifications/contract/notifications';
import { CallMediaService, UserMediaService } from '../../webrtc/contract/media';
import { WebRtcCallControllerService } from '../../webrtc/contract/webrtc';
import { audioContext } from '../../webrtc/media/audio-context';
import { createMedia } from '../../webrtc/media/create-media';
import { WebRtcCallControllerServiceImpl } from '../../webrtc/signalling/controller';
import { type PlacementTable, place, sessionSeats } from '../contract/placement';
import { RightsService } from '../contract/rights';

const path = '/voip/settings';

/** Everything that phones in the one window where calls run; its parts need each other, so they are made together. */
class CallServices {
  private readonly api = inject(ApiClientService);
  private readonly notifications = inject(NotificationService);
  private readonly voipSettings = new DataEventDispatcher<VoipSettingsInfoResponse>();
  private readonly callSettings = new DataEventDispatcher<CallSettingsResponse>();
  private readonly devices = new StandardDevices(this.voipSettings);

  readonly media = createMedia({
    clock: systemClock,
    callDeviceSettings: this.devices.callDeviceSettings,
    audioNotificationSettings: new DataEventDispatcher<{ hangupFile?: string }>(),
    publishError: (key, args) => void this.notifications.publishError(undefined, { key, args }),
  });
  readonly controller = new WebRtcCallControllerServiceImpl({
    client: new WebRtcClientService(this.api),
    clock: systemClock,
    userMedia: this.media.userMedia,
    callMedia: this.media.callMedia,
    userMediaDevices: this.media.mediaDevices.devices,
  });
  readonly control = createCallControl({
    clock: systemClock,
    login: inject(LoginService),
    rights: inject(RightsService),
    texts: inject(TranslateService),
    notifications: this.notifications,
    client: new CallClientService(this.api),
    controller: this.controller,
    userMedia: this.media.userMedia,
    settings: this.devices,
    voipSettings: this.voipSettings,
    callSettings: this.callSettings,
    autoAnswer: () => ({ phoneShell: MobileNativeHelper.mobileNative }),
    ringing: { tones: inject(AudioNotificationService) },
    initAudio: async () => audioContext().state !== 'closed',
    setDnd: (on, message) => this.setDnd(on, message),
  });

  constructor() {
    const request = VoipSettingsInfoRequest.of({ subscribeForCallSettings: true });
    const isNews = isA(VoipSettingsInfoResponse, CallSettingsResponse);
    this.api
      .permanentSubscription(() =>
        this.api.simpleObserveSingleResponse(isNews, QueryBuilder.subscribe(path, request)),
      )
      .subscribe((news) => {
        if (news instanceof CallSettingsResponse) this.callSettings.trigger(news);
        else this.voipSettings.trigger(news);
      });
    this.devices.follow(this.controller.webRtcSettings, this.media.mediaDevices.devices);
    this.controller.checkServerSettings();
  }

  private async setDnd(newDnd: boolean, newMessage?: string): Promise<boolean> {
    const globalDndUpdate = DndUpdate.of({ updateType: 'DndOnly', newDnd, newMessage });
    const request = VoipSettingsDndUpdateRequest.of({ globalDndUpdate });
    const query = QueryBuilder.query(path, request);
    const answer = await this.api.simplePromiseSingleResponse(isA(VoipSettingsUpdateResponse), query);
    return answer.success;
  }
}

/** The window that can be heard plays for all. */
function createRingTones(): AudioNotificationService {
  const ipc = inject(IpcWrapper, { optional: true });
  if (ipc && !WindowHelper.inWindow('Api')) return new RemoteRingTones(ipc);
  const player = new RingTonePlayer();
  if (ipc) inject(DestroyRef).onDestroy(serveRingTones(ipc, player));
  return player;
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
    create: () => inject(CallServices).media.callMedia,
  }),
  place({
    key: WebRtcCallControllerService,
    seats: sessionSeats.webRtcCallController,
    create: () => inject(CallServices).controller,
  }),
  place({
    key: CallControlService,
    seats: sessionSeats.callControl,
    description: callControlDescription,
    create: () => inject(CallServices).control,
  }),
  place({
    key: CallInitiationHelper,
    seats: sessionSeats.callInitiation,
    create: () =>
      new CallInitiationHelper(inject(CallControlService), inject(NotificationService), systemClock),
  }),
  place({ key: AudioNotificationService, seats: sessionSeats.ringTones, create: createRingTones }),
];
