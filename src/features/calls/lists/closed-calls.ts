import type { WebRtcCallInfo } from '#features/webrtc/contract/webrtc';
import type { Call } from '../contract/call-model';
import { noActions } from '../model/action-info';
import { callHasCallId, createCall, markClosed } from '../model/call';
import { type CallSources, legParties } from './build-calls';

/** How long a screen still shows a call that has ended. */
export const callCloseDelayMsecs = 5000;

/** Later it has been shown, and its time is over. */
const justNowMsecs = 1000;

export const isExpired = ({ endClientTime }: Pick<Call, 'endClientTime'>, now: number) =>
  endClientTime > 0 && endClientTime + callCloseDelayMsecs <= now;

/** Keeps calls for a moment after they have ended, also those that were over before anybody saw them. */
export function withClosedCalls(
  calls: readonly Call[],
  shown: readonly Call[],
  legs: readonly WebRtcCallInfo[],
  { now, resolve }: Pick<CallSources, 'now' | 'resolve'>,
): readonly Call[] {
  const running = calls.filter((call) => !isExpired(call, now));
  const known = new Set(running.map(({ callId }) => callId));
  const gone = shown
    // A call that got another number goes on.
    .filter(({ callId }) => !known.has(callId) && !running.some((call) => callHasCallId(call, callId)))
    .filter((call) => !isExpired(call, now))
    .map((call) => {
      const ended = legs.find(({ callId, terminatedReason }) => callId === call.callId && terminatedReason);
      return markClosed(call, ended?.terminatedReason ?? call.closeReason, now);
    });
  for (const { callId } of gone) known.add(callId);

  const missed = legs
    .filter((leg) => {
      const { callId, outbound, local, remote, terminatedTime } = leg;
      if (!outbound || !local || !remote || !terminatedTime || known.has(callId)) return false;
      known.add(callId);
      return now - terminatedTime < justNowMsecs;
    })
    .map((leg) => endedCall(leg, resolve));
  return [...running, ...gone, ...missed];
}

function endedCall(info: WebRtcCallInfo, resolve: CallSources['resolve']): Call {
  return createCall({
    ...legParties(info, resolve),
    callId: info.callId,
    webrtcCallId: info.webrtcCallId,
    callScreenCallId: info.callScreenCallId,
    status: 'Closed',
    personalCallDirection: 'Source',
    calls: [],
    callActionInfo: noActions,
    silenced: false,
    onThisDevice: true,
    serverTimeDelta: 0,
    startClientTime: info.startTime,
    openClientTime: info.localOpenTime && info.remoteOpenTime ? info.remoteOpenTime : 0,
    closeTime: info.terminatedTime!,
    closeReason: info.terminatedReason,
  });
}
