/*
 * Combines the VoIP settings, the WebRTC state and the list of media devices into the events from
 * which call control reads the user's devices. One shared handler listens to the three sources, so
 * a change in one recomputes everything from the latest values of all. Nothing is published until
 * each source has delivered something usable. The chosen microphone is kept in a field beside the
 * events, because a recomputation builds the settings anew and would otherwise drop it.
 */
import { BridgeDevice, type Data, SipClient, SipPhone } from '../../../api/contract/messages';
import type { VoipSettingsInfoResponse } from '../../../api/messages/telephony-settings';
import { DataEventDispatcher, EventDispatcher, type IDataEvent } from '../../../foundation/contract/events';
import type { MediaDevice, UserMediaDevices } from '../../webrtc/contract/media';
import type { WebRtcSettingsInfo } from '../../webrtc/contract/webrtc';
import type {
  AudioDevices,
  AvailableCallDeviceSettings,
  CallControlSettingsService,
  CallDeviceSettings,
  CallDeviceType,
} from '../contract/call-control-settings';

/** What call control has to know of the user's devices. */
export type CallDevices = Pick<
  CallControlSettingsService,
  | 'callDeviceSettings'
  | 'availableCallDeviceSettings'
  | 'availableAudioDevices'
  | 'webRtcInputDevicesEnumerated'
  | 'webRtcInputDevicesUpdated'
  | 'setAudioInputDevice'
>;

/** What somebody phones with who has chosen nothing: this client if it can be a phone, else a desk phone. */
export class StandardDevices implements CallDevices {
  readonly callDeviceSettings = new DataEventDispatcher<CallDeviceSettings>();
  readonly availableCallDeviceSettings = new DataEventDispatcher<AvailableCallDeviceSettings>();
  readonly availableAudioDevices = new DataEventDispatcher<AudioDevices>();
  readonly webRtcInputDevicesEnumerated = new DataEventDispatcher(false);
  readonly webRtcInputDevicesUpdated = new EventDispatcher<readonly boolean[]>();
  private audioInputDevice?: MediaDevice;

  constructor(private readonly voipSettings: IDataEvent<Data<VoipSettingsInfoResponse>>) {}

  /** As soon as this client knows what it can do. */
  follow(webRtc: IDataEvent<WebRtcSettingsInfo>, media: IDataEvent<UserMediaDevices>): void {
    const update = () => this.update(webRtc.value, media.value);
    this.voipSettings.on(update);
    webRtc.on(update);
    media.on(update);
  }

  setAudioInputDevice(device: MediaDevice | undefined): void {
    // Kept even when no settings exist yet: the first update then puts it into the settings it
    // publishes.
    this.audioInputDevice = device;
    const { value } = this.callDeviceSettings;
    if (value) this.callDeviceSettings.triggerIfChanged({ ...value, audioInputDevice: device });
  }

  private update(webRtc: WebRtcSettingsInfo | undefined, media: UserMediaDevices | undefined): void {
    const { value: own } = this.voipSettings;
    // A serverSupport of false counts as an answer; only undefined means that WebRTC is still
    // unknown. Until then the events keep what they had.
    if (!own || webRtc?.serverSupport === undefined || !media) return;
    const devices = (own.devices ?? []) as readonly unknown[];
    // Selects by class, so an entry that is a plain object of the same shape is left out. The
    // order of the list is kept.
    const ofType = <T>(type: abstract new () => T) => devices.filter((one): one is T => one instanceof type);
    // A SipPhone marked as appDevice is dropped here and so can't make 'Phone' available below.
    const [sipPhones, bridgeDevices, sipClients] = [
      ofType(SipPhone).filter(({ appDevice }) => !appDevice),
      ofType(BridgeDevice),
      ofType(SipClient),
    ];
    const { availableDevices: webRtcSipPhones, availableMediaStreamTypes: webRtcTypes } = webRtc;
    const deviceTypes: CallDeviceType[] = [];
    // The order of the pushes is the order of preference, since deviceTypes[0] becomes the type in
    // force. With WebRTC and one desk phone the list is ['WebRTC', 'Phone'] and the type 'WebRTC';
    // without media stream types it is ['Phone']; with neither the type is undefined.
    if (webRtc.sipPhonesAvailable && webRtcTypes.length) deviceTypes.push('WebRTC');
    if (sipPhones.length) deviceTypes.push('Phone');

    // Settings without a route add nothing to activeRoutes, and missing routeSettings give an
    // empty list.
    this.availableCallDeviceSettings.triggerIfChanged({
      ...{ deviceTypes, sipPhones, bridgeDevices, sipClients, webRtcTypes, webRtcSipPhones },
      externalNumber: false,
      activeRoutes: own.routeSettings?.flatMap(({ route }) => route ?? []) ?? [],
      userMediaDevices: media,
    });
    const { audioInputs, audioOutputs, enumerated } = media;
    this.availableAudioDevices.triggerIfChanged({ audioInputs, audioOutputs });
    this.callDeviceSettings.triggerIfChanged({
      type: deviceTypes[0],
      sipPhone: sipPhones[0],
      activeRouteId: own.activeRouteId,
      webRtcEnabledSipPhones: [],
      autoAnswerAllowed: false,
      audioInputDevice: this.audioInputDevice,
      audioOutputVolumePercent: 100,
      dnd: own.dnd,
      openActiveCallsForCalls: 'Auto',
      openActiveCallsForCallsOnSmall: 'Auto',
      openActiveCallsRinging: true,
      openActiveCallsRingingOnSmall: true,
    });
    this.webRtcInputDevicesEnumerated.triggerIfChanged(enumerated);
  }
}
