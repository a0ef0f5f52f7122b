import type { Data, EntityId, SipPhone } from '#api/contract/messages';
import { CallActionErrorResponse } from '#api/messages/call-action-responses';
import type { CallSettingsResponse } from '#api/messages/call-actions';
import type { MediaStreamType, UserMediaService } from '#features/webrtc/contract/media';
import type { OutgoingCall, WebRtcCallInfo } from '#features/webrtc/contract/webrtc';
import { RejectionReason } from '#foundation/contract/errors';
import type { IDataEvent, ISettableDataEvent } from '#foundation/contract/events';
import { getLogger } from '#foundation/contract/logging';
import type { TranslateService } from '#foundation/contract/texts';
import type { RightsService } from '#ui/frame/contract/rights';
import type { StoredSetting, StoredSettingInfo } from '#ui/frame/contract/settings-store';
import type { CallDeviceType } from '../contract/call-control-settings';
import type { Call } from '../contract/call-model';
import type { Forward } from '../contract/calls';
import type { CallLists, CallListsOptions } from '../lists/call-lists';
import { callHasCallId, otherParty } from '../model/call';
import type { CarriedCall } from '../phone/carried-call';
import { choosePhone, type PhoneWarning } from '../phone/choose-phone';
import type { Registration, RegistrationSurroundings } from '../phone/registration';
import { getCurrentOpenDevice } from '../rules/own-device';
import { getWebRtcSipPhones } from '../shared/own-phones';
import { forwardedCalls, quietCalls, SharedCalls, SharedIds } from './shared-calls';

export const log = getLogger('CallControlService');

export interface CallSurroundings extends CallListsOptions, RegistrationSurroundings {
  readonly userMedia: UserMediaService;
  readonly rights: Pick<RightsService, 'hasRight'>;
  readonly texts: Pick<TranslateService, 'getTranslation'>;
  readonly callSettings: IDataEvent<Data<CallSettingsResponse>>;
  setDnd(on: boolean, message?: string): Promise<void>;
  /** False when this window cannot let calls be heard. */
  initAudio(): Promise<boolean>;
  /** Where only one window carries calls, and can be missing for a moment. */
  readonly carried?: ISettableDataEvent<CarriedCall | null>;
  /** Guests have one device. */
  share?<T>(info: StoredSettingInfo<T>): StoredSetting<T>;
  /** Lets the user hear the keys. */
  playDtmf?(digits: string): void;
}

/** The first picks up a call that rings elsewhere, the second takes over one that is open elsewhere. */
type DialCode = '*80*' | '*898*';

/** In the log; people read nothing then. */
export const noReason = 'no reason';

/** So long the server may take to connect a call with whoever has dialled its code. */
const connectingMsecs = 2000;

/** What all actions are made of. */
export class CallContext {
  /** The call looks as before until it is connected, and a double click would dial again. */
  private readonly dialled = new Set<string>();
  readonly quiet: SharedIds;
  readonly forwards: SharedCalls<Forward>;

  constructor(
    readonly around: CallSurroundings,
    readonly lists: CallLists,
    private readonly registration: Pick<Registration, 'awaitAvailable'>,
    readonly muted: SharedIds,
  ) {
    this.quiet = new SharedIds(around.share?.(quietCalls));
    this.forwards = new SharedCalls(around.share?.(forwardedCalls));
  }

  get deviceType(): CallDeviceType | undefined {
    return this.around.settings.callDeviceSettings.value?.type;
  }

  get activeRouteId(): number {
    return this.around.settings.callDeviceSettings.value?.activeRouteId ?? 0;
  }

  /** The parts that this client has in a call, as they are at this moment. */
  legsOf(call: Call): readonly WebRtcCallInfo[] {
    const { value: legs = [] } = this.around.controller.calls;
    const belongs = ({ webrtcCallId, callId }: WebRtcCallInfo) =>
      webrtcCallId === call.webrtcCallId || (!!callId && callHasCallId(call, callId));
    return legs.filter((leg) => !leg.terminated && belongs(leg));
  }

  legOf(call: Call): WebRtcCallInfo | undefined {
    const legs = this.legsOf(call);
    return legs.find(({ webrtcCallId }) => webrtcCallId === call.webrtcCallId) ?? legs[0];
  }

  /** The user's phone that has the call, when it is none of our clients. */
  phoneOf({ calls: [record] }: Call): CallDeviceType | undefined {
    const { availableCallDeviceSettings } = this.around.settings;
    return record && getCurrentOpenDevice(record, availableCallDeviceSettings.value);
  }

  /** The call as it is now, where the caller may have an older record of it. */
  latest(call: Call): Call {
    return this.lists.activeCallById(call.callId) ?? call;
  }

  async requireAudio(): Promise<void> {
    if (!(await this.around.initAudio())) throw RejectionReason.internal('Audio init failed');
  }

  findWebRtcSourceDevice(): Data<SipPhone> | PhoneWarning {
    const { settings, voipSettings, autoAnswer } = this.around;
    const { value: own } = settings.callDeviceSettings;
    const { value: available } = settings.availableCallDeviceSettings;
    if (!own || !available) return 'warn.sipPhone.notAvailable';
    const phones = getWebRtcSipPhones(own, available, { phoneShell: autoAnswer().phoneShell });
    return choosePhone(phones, own, voipSettings.value?.routeSettings);
  }

  /** Fails with what the user can do about it. */
  requirePhone(action: string): Data<SipPhone> {
    const phone = this.findWebRtcSourceDevice();
    if (typeof phone !== 'string') return phone;
    log.w(`No phone to ${action} with: ${phone}`)();
    throw RejectionReason.from(`Not a SipPhone: ${phone}`, { titleKey: phone, hideReason: true });
  }

  /** A client that has just started is a phone within moments. */
  async callWith(phone: Data<SipPhone>, call: OutgoingCall): Promise<void> {
    await this.registration
      .awaitAvailable()
      .catch((error) => log.reason('Calling without a registered phone', error)());
    await this.around.controller.makeCall(phone, call);
  }

  /** Has this client call a code, by which the server connects it with a call that is elsewhere. */
  async dialCode(
    phone: Data<SipPhone>,
    code: DialCode,
    callId: string,
    {
      call,
      type,
      routeId,
      muted,
    }: { call?: Call; type: MediaStreamType; routeId?: EntityId; muted?: boolean },
  ): Promise<void> {
    const targetNumber = `${code}${callId.split('_')[0]}`;
    if (this.dialled.has(targetNumber)) return;
    this.dialled.add(targetNumber);
    const forget = () => void this.dialled.delete(targetNumber);
    const other = call && otherParty(call);
    try {
      await this.callWith(phone, {
        routeId: Number(routeId) || this.activeRouteId,
        targetNumber,
        type,
        muted,
        dialledNumber: other?.internalNumber || other?.externalNumber,
        displayName: other?.displayName,
      });
      this.around.clock.after(connectingMsecs, forget);
    } catch (error) {
      forget();
      throw error;
    }
  }

  /** Answers whether the server has begun; fails with its reason when it refuses. */
  async ask(
    request: Parameters<CallSurroundings['client']['act']>[0],
    describe: (message: string | undefined) => string,
  ): Promise<boolean> {
    log.i('Asking the server', request)();
    const answer = await this.around.client.act(request);
    if (answer instanceof CallActionErrorResponse) {
      const message = answer.errorMessage || undefined;
      const text = describe(message);
      log.w(text)();
      throw RejectionReason.internal(text, message);
    }
    return answer.initiated;
  }
}
