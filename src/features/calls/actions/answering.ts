import { CallActionPickupCallRequest } from '#api/messages/call-actions';
import type { MediaStreamType } from '#features/webrtc/contract/media';
import type { CallRejectReason, WebRtcCallInfo } from '#features/webrtc/contract/webrtc';
import { RejectionReason } from '#foundation/contract/errors';
import type { Call } from '../contract/call-model';
import type { CallTarget } from '../contract/calls';
import { callHasCallId, ownParty } from '../model/call';
import { type CallContext, log } from './context';
import { getPickupSettings } from './dialling';

const pickupError = (message = 'pickup error') => message;

export function answering(context: CallContext) {
  const { controller, clock } = context.around;

  async function answer(call: Call, type: MediaStreamType = 'Audio'): Promise<boolean> {
    const callId = ownParty(call)?.callId || call.callee?.callId || call.callId;
    if (context.deviceType === 'WebRTC') {
      await context.requireAudio();
      const leg = context.legOf(call);
      if (leg) return controller.answerCall(leg.webrtcCallId, type);
      // The caller has just given up. What is over for the user alone can be taken back from the group.
      if (context.lists.isOver(call)) return false;
      const phone = context.findWebRtcSourceDevice();
      if (typeof phone !== 'string') {
        await context.dialCode(phone, '*80*', call.callId, { call, type });
        return true;
      }
    }
    const request = CallActionPickupCallRequest.of({ callId, dialoutSettings: getPickupSettings(context) });
    return context.ask(request, pickupError);
  }

  /** Nothing when the call has not come here in time. */
  function awaitWebRtcCall(callId: string, timeoutMsecs: number): Promise<Call | undefined> {
    return new Promise((resolve) => {
      const finish = (call?: Call) => {
        cancel();
        // The first list can come before there is anything to remove.
        queueMicrotask(() => stop());
        resolve(call);
      };
      const cancel = clock.after(timeoutMsecs, finish);
      const stop = context.lists.ownActiveCalls.on(({ calls }) => {
        const call = calls.find((one) => callHasCallId(one, callId) && context.legOf(one));
        if (call) finish(call);
      });
    });
  }

  /** A call that is promised, and then does not come, must not be taken unasked on another day. */
  async function whenItComes<T>(
    callId: string,
    timeoutMsecs: number,
    act: (call: Call | undefined, leg: WebRtcCallInfo | undefined) => Promise<T>,
  ): Promise<T> {
    try {
      const call = await awaitWebRtcCall(callId, timeoutMsecs);
      return await act(call, call && context.legOf(call));
    } finally {
      controller.forgetAutoCallId(callId);
    }
  }

  /** The controller may have begun to answer it by itself. */
  async function isAnswered({ webrtcCallId }: WebRtcCallInfo): Promise<boolean> {
    const find = (legs: readonly WebRtcCallInfo[]) => legs.find((leg) => leg.webrtcCallId === webrtcCallId);
    const legs = await controller.calls.awaitChecked((all) => {
      const leg = find(all);
      return !leg || leg.terminated || !!leg.localOpenTime;
    });
    return !!find(legs)?.localOpenTime;
  }

  function requireWebRtc(action: string): void {
    if (context.deviceType === 'WebRTC') return;
    throw RejectionReason.internal(`TODO: not implemented, ${action} while webrtc is not selected`);
  }

  return {
    async accept(call: Call, reason: string, type?: MediaStreamType): Promise<void> {
      log.i(`Accept call ${call.callId} with device type ${context.deviceType}, because ${reason}`)();
      await answer(context.latest(call), type);
    },

    async pickup(
      callId: string,
      { routeId = 0, personId = 0 }: CallTarget,
      type: MediaStreamType = 'Audio',
    ): Promise<boolean> {
      log.i(`Pick up call with device type ${context.deviceType} callid ${callId}`)();
      if (context.deviceType !== 'WebRTC') {
        const request = CallActionPickupCallRequest.of({
          callId,
          routeId,
          personId,
          dialoutSettings: getPickupSettings(context),
        });
        return context.ask(request, pickupError);
      }
      await context.requireAudio();
      const call = context.lists.activeCallById(callId);
      const leg = call && context.legOf(call);
      if (leg) return controller.answerCall(leg.webrtcCallId, type);
      const isOwnRoute = !!routeId && call && ownParty(call)?.routeId === routeId;
      const options = { call, type, routeId: isOwnRoute ? routeId : undefined };
      await context.dialCode(context.requirePhone('pickup'), '*80*', callId, options);
      return true;
    },

    async acceptRinging(reason: string): Promise<boolean> {
      const call = context.lists.ringing.callToAccept;
      if (!call) return false;
      log.i(`Accept ringing call ${call.callId}, because ${reason}`)();
      return answer(call);
    },

    async autoAcceptCallWithWebRtc(
      callId: string,
      type: MediaStreamType = 'Audio',
      timeoutMsecs = 30_000,
    ): Promise<boolean> {
      log.i(`autoAcceptCallWithWebRtc ${callId}`)();
      requireWebRtc('autoAcceptCallWithWebRtc');
      void controller.registerAutoAnswerCallId(callId, type);
      const audio = context.around.initAudio();
      return whenItComes(callId, timeoutMsecs, async (call, leg) => {
        if (!call || !leg) return false;
        if (call.status !== 'Connecting') return call.status === 'Open';
        if (!(await audio)) throw RejectionReason.internal('Audio init failed');
        return (await controller.answerCall(leg.webrtcCallId, type)) || isAnswered(leg);
      });
    },

    async autoRejectCallWithWebRtc(
      callId: string,
      why: CallRejectReason,
      timeoutMsecs = 30_000,
    ): Promise<boolean> {
      requireWebRtc('autoAcceptCallWithWebRtc');
      const reason = 'auto reject from native';
      void controller.registerAutoRejectCallId(callId, why, reason);
      return whenItComes(callId, timeoutMsecs, async (call, leg) => {
        if (!call || !leg) {
          log.w(`Call to reject not found for ${callId}`)();
          return false;
        }
        if (call.status === 'Connecting') return controller.reject(leg.webrtcCallId, why, reason);
        return call.status === 'Closed';
      });
    },
  };
}
