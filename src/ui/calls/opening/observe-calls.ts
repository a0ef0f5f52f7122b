import type { AllCallMedia, MediaStreamType } from '../../webrtc/contract/media';

/** As much of the calls as decides whether they should be seen. */
export interface ObservedCalls {
  /** The last call that had the own media. */
  readonly consumerId?: number;
  /** Absent while nothing flows. */
  readonly sent?: MediaStreamType;
  readonly received?: MediaStreamType;
  readonly ringingWebRtc: boolean;
  readonly ringingNonWebRtc: boolean;
}

export const noCalls: ObservedCalls = { ringingWebRtc: false, ringingNonWebRtc: false };

export function observeCalls(
  before: ObservedCalls,
  { currentUserMediaConsumerId: consumer, callMedia }: AllCallMedia,
  ringing: Pick<ObservedCalls, 'ringingWebRtc' | 'ringingNonWebRtc'>,
): ObservedCalls {
  const media = consumer === undefined ? undefined : callMedia.get(consumer);
  const sent = media?.local?.state.type;
  const received = media?.remote?.state.type;
  // A call that is resumed is not a new one.
  const consumerId = sent || received ? consumer : before.consumerId;
  return { consumerId, sent, received, ...ringing };
}
