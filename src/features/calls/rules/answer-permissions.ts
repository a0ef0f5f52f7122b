import type { ActiveCall, CallParticipant, CallStatus, Data } from '#api/contract/messages';
import type { MediaStreamType } from '#features/webrtc/contract/media';
import type { WebRtcCallInfo } from '#features/webrtc/contract/webrtc';
import { EqualityHelper } from '#foundation/contract/equality';
import type { CallDeviceType } from '../contract/call-control-settings';
import type { OwnDevice } from './own-device';

/** This client's own part in a call, and what it could send there now. */
export interface Leg {
  readonly info: WebRtcCallInfo;
  readonly canAnswer: readonly MediaStreamType[];
  readonly canResume: readonly MediaStreamType[];
}

export interface AnswerQuestion {
  readonly status: CallStatus;
  readonly call?: Data<ActiveCall>;
  readonly leg?: Leg;
  readonly device: OwnDevice;
  readonly openOn?: CallDeviceType;
  /** The user, as the server has them in this call. */
  readonly own?: Data<CallParticipant>;
}

const nothing = {
  answerAllowed: false,
  answerWithVideoAllowed: false,
  moveToDeviceAllowed: false,
  moveToDeviceWithVideoAllowed: false,
  enableScreenAllowed: false,
};
export type AnswerPermissions = Readonly<typeof nothing>;

/** Whether a call can be taken, or taken over, on the device that the user has chosen. */
export function isAnswerAllowed(question: AnswerQuestion): AnswerPermissions {
  const { status, leg, device, openOn } = question;
  if (status === 'Connecting') return { ...nothing, ...whileRinging(question) };
  if (status === 'Closed') return nothing;
  const can = (type: MediaStreamType) => !!leg?.canResume.includes(type);
  const isHere = device.type === 'WebRTC';
  return {
    ...nothing,
    moveToDeviceAllowed: isHere ? !leg || can('Audio') : openOn !== device.type,
    moveToDeviceWithVideoAllowed: isHere && (!leg || can('Video')),
    enableScreenAllowed: can('Screen'),
  };
}

function whileRinging({ call, leg, device, own }: AnswerQuestion): Partial<AnswerPermissions> {
  if (leg && device.type === 'WebRTC') {
    const { info, canAnswer } = leg;
    if (info.outbound) return nothing;
    return {
      answerAllowed: canAnswer.includes('Audio'),
      answerWithVideoAllowed: canAnswer.includes('Video'),
    };
  }
  if (!call || call.dialout || call.personalCallDirection === 'Source' || isMachine(own)) return nothing;
  const routeId = Number(own?.routeId ?? 0);
  if (routeId <= 0 && device.activeRouteId !== routeId) return { answerAllowed: true };
  return { answerAllowed: device.answersByItself || !ringsAt(device, own) };
}

const isMachine = (own: Data<CallParticipant> | undefined) =>
  !!own && (own.faxDevice || own.answeringMachineDevice || own.conferenceDevice || own.scriptDevice);

/** Then there is nothing to do from here: the user picks up that device. */
const ringsAt = ({ deviceIds }: OwnDevice, own: Data<CallParticipant> | undefined) =>
  EqualityHelper.arrayEqualsUnordered(deviceIds, own?.activeDeviceIds);
