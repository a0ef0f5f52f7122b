import type { WebRtcCallInfo } from '#features/webrtc/contract/webrtc';
import { DataEventDispatcher } from '#foundation/contract/events';
import { getLogger } from '#foundation/contract/logging';
import type { Call } from '../contract/call-model';
import type { AudioNotificationService, RingToneInfo } from '../contract/ring-tones';
import { otherParty, ownParty } from '../model/call';
import type { Viewer } from '../model/party';
import { isCallRingingAtUserDevice, isCallVisible } from '../rules/visibility';

export interface RingingState {
  readonly webRtc: readonly RingToneInfo[];
  readonly phone: readonly RingToneInfo[];
  readonly silenced: boolean;
  readonly callOpen: boolean;
  /** The one that a headset or a shortcut answers. */
  readonly callToAccept?: Call;
}

/** What is to be heard of the user's calls. */
export function ringingState(
  calls: readonly Call[],
  legs: readonly WebRtcCallInfo[],
  viewer: Viewer,
  /** The phones that this client is. */
  ownPhoneIds: readonly number[] = [],
): RingingState {
  const visible = calls.filter((call) => isCallVisible(call, viewer));
  const ringing = visible
    .filter((call) => isCallVisible(call, viewer, { onlyRinging: true }))
    .map((call) => ({ call, leg: legs.find(({ webrtcCallId }) => webrtcCallId === call.webrtcCallId) }));
  // A window that has just begun anew has no part in the call yet, and can pick it up.
  const ringsHere = (call: Call) =>
    call.callActionInfo.canAccept &&
    ownPhoneIds.some((id) => ownParty(call)?.pvxParticipant?.activeDeviceIds?.includes(id));
  const answerable = ringing
    .filter(({ call, leg }) => (leg ? waitsForAnswer(leg) : ringsHere(call)))
    .map(({ call }) => call);
  const elsewhere = ringing.filter(
    ({ call, leg }) => !leg && !answerable.includes(call) && isCallRingingAtUserDevice(call, viewer.personId),
  );
  const loud = ({ silenced }: Call) => !silenced;
  return {
    webRtc: answerable.filter(loud).map(ringtoneInfoFromCall),
    phone: elsewhere
      .map(({ call }) => call)
      .filter(loud)
      .map(ringtoneInfoFromCall),
    silenced: ringing.some(({ call }) => call.silenced),
    callOpen: visible.some(isTalk) || ringing.some(({ leg }) => leg?.localOpenTime),
    callToAccept: answerable[0],
  };
}

const waitsForAnswer = ({ outbound, terminated, localOpenTime, immediateAutoAnswer }: WebRtcCallInfo) =>
  !outbound && !terminated && !localOpenTime && !immediateAutoAnswer;

/** A call that a machine has taken keeps nobody busy. */
function isTalk({ status, personalCallDirection, callee }: Call): boolean {
  const there = callee?.pvxParticipant;
  const machine = there?.answeringMachineDevice || there?.scriptDevice || there?.faxDevice;
  return status === 'Open' && (personalCallDirection === 'Source' || !machine);
}

function ringtoneInfoFromCall(call: Call): RingToneInfo {
  const [caller, own] = [otherParty(call), ownParty(call)];
  return {
    callerContactId: caller?.displayPersonId || caller?.displayCompanyId || undefined,
    callerInternal: !!caller?.internal,
    callerVip: !!caller?.vip,
    ringingDeviceIds: own?.deviceIds ?? [],
    ringingRouteId: own?.routeId,
  };
}

export interface RingingSurroundings {
  readonly tones: AudioNotificationService;
  /** The system may have been told not to disturb. */
  readonly isQuiet?: () => boolean;
}

const log = getLogger('CallRinging');

/** Lets calls be heard, and tells who wants to know that they ring. */
export class Ringing {
  readonly ringingWebRtc = new DataEventDispatcher(false);
  readonly ringingNonWebRtc = new DataEventDispatcher(false);
  readonly silencedWebRtc = new DataEventDispatcher(false);
  callToAccept?: Call;

  constructor(private readonly around: RingingSurroundings) {}

  update(
    { webRtc, phone, silenced, callOpen, callToAccept }: RingingState,
    /** They wait for the user, and there is nothing to answer. */
    back: readonly Call[] = [],
  ): void {
    const { tones, isQuiet } = this.around;
    const heard = [...webRtc, ...back.map(ringtoneInfoFromCall)];
    this.callToAccept = callToAccept;

    const quiet = !!isQuiet?.();
    if (!heard.length) tones.stopRingToneWebRtc();
    else if (quiet) log.i('Not playing ring tone for WebRTC call, because of OS DND')();
    else tones.playRingToneWebRtc(heard);
    if (!phone.length) tones.stopRingTonePhone();
    else if (quiet) log.i('Not playing ring tone for phone call, because of OS DND')();
    else tones.playRingTonePhone(phone);
    // Only now, or the call that was just answered would knock.
    tones.setCallOpen(callOpen);

    this.ringingWebRtc.trigger(webRtc.length > 0);
    this.ringingNonWebRtc.trigger(phone.length > 0);
    this.silencedWebRtc.trigger(silenced);
  }

  stop(): void {
    this.update({ webRtc: [], phone: [], silenced: false, callOpen: false });
  }
}
