import type { AllCallMedia, MediaStreamType } from '#features/webrtc/contract/media';

/** As much of the calls as decides whether they should be seen. */
export interface ObservedCalls {
  /** The last call that had the own media. */
  readonly userMediaConsumerId?: number;
  /** Absent while nothing flows. */
  readonly localStreamType?: MediaStreamType;
  readonly remoteStreamType?: MediaStreamType;
  readonly ringingWebRtc: boolean;
  readonly ringingNonWebRtc: boolean;
}

export const noCalls: ObservedCalls = { ringingWebRtc: false, ringingNonWebRtc: false };

export function determineCurrentState(
  before: ObservedCalls,
  { currentUserMediaConsumerId: consumer, callMedia }: AllCallMedia,
  ringing: Pick<ObservedCalls, 'ringingWebRtc' | 'ringingNonWebRtc'>,
): ObservedCalls {
  const media = consumer === undefined ? undefined : callMedia.get(consumer);
  const localStreamType = media?.local?.state.type;
  const remoteStreamType = media?.remote?.state.type;
  // A call that is resumed is not a new one.
  const userMediaConsumerId = localStreamType || remoteStreamType ? consumer : before.userMediaConsumerId;
  return { userMediaConsumerId, localStreamType, remoteStreamType, ...ringing };
}
