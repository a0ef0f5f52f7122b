import { CallActionHangupRequest } from '#api/messages/call-actions';
import type { CallRejectReason, WebRtcCallInfo } from '#features/webrtc/contract/webrtc';
import type { Call } from '../contract/call-model';
import type { HangupMode } from '../contract/calls';
import { ownParty } from '../model/call';
import { type CallContext, log, noReason } from './context';

export function ending(context: CallContext) {
  const { controller } = context.around;

  /** First here, then at the server, which also knows the user's other devices. */
  async function end(
    call: Call,
    reason: string,
    mode: HangupMode,
    verb: 'hangup' | 'reject',
    endLeg: (leg: WebRtcCallInfo) => Promise<boolean>,
  ): Promise<boolean> {
    log.i(`${verb} call with mode ${mode} and reason ${reason}`)();
    const legs = context.legsOf(call);
    const known = context.lists.activeCallById(call.callId);
    // Whatever is gone needs no end.
    if (!legs.length && (!known || known.status === 'Closed')) return true;
    // Each of them at once, as a lost line can keep the first one waiting.
    const endings = await Promise.allSettled(legs.map(endLeg));
    const refusal = endings.find((ending) => ending.status === 'rejected');
    // What is over here needs no more of the user, however long the server takes to accept it.
    if (refusal && context.legsOf(call).length) throw refusal.reason;
    if (legs.length && mode !== 'AllRelatedCalls') return true;
    if (mode === 'LocalDeviceOnly') return false;

    const callId = ownParty(known ?? call)?.callId || call.callId;
    const request = CallActionHangupRequest.of({
      callId,
      terminateAllRelatedCalls: mode === 'AllRelatedCalls',
      reason,
      onlyReject: verb === 'reject',
    });
    return context.ask(request, (message = noReason) => `Failed to ${verb} call ${callId}: ${message}`);
  }

  const hangup = (call: Call, reason: string, mode: HangupMode = 'LocalDeviceOrCall') =>
    end(call, reason, mode, 'hangup', ({ webrtcCallId }) => controller.hangup(webrtcCallId, reason));

  const reject = (
    call: Call,
    why: CallRejectReason,
    reason: string,
    mode: HangupMode = 'LocalDeviceOrCall',
  ) => end(call, reason, mode, 'reject', ({ webrtcCallId }) => controller.reject(webrtcCallId, why, reason));

  return {
    hangup,
    reject,

    async silence(call: Call): Promise<void> {
      context.lists.silence(call);
    },

    async rejectRinging(why: CallRejectReason, reason: string): Promise<boolean> {
      const call = context.lists.ringing.callToAccept;
      return !!call && reject(call, why, reason);
    },

    async hangupCurrentCall(reason: string): Promise<boolean> {
      const call = context.lists.currentWebRtcCall.value;
      return !!call && hangup(call, reason);
    },

    async hangupAll(reason: string): Promise<void> {
      const legs = controller.calls.value ?? [];
      const own = legs.filter(({ outbound, localOpenTime }) => outbound || localOpenTime);
      await Promise.allSettled(own.map(({ webrtcCallId }) => controller.hangup(webrtcCallId, reason)));
    },
  };
}
