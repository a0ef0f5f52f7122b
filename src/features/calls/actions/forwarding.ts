import {
  CallActionConnectCallsRequest,
  CallActionForwardCallRequest,
  CallActionRenegotiateRequest,
  CallForwardSettings,
  type RenegotiateAction,
} from '#api/messages/call-actions';
import type { MediaStreamType } from '#features/webrtc/contract/media';
import { RejectionReason } from '#foundation/contract/errors';
import { PhonenumberHelper } from '#foundation/contract/phone-numbers';
import type { Call } from '../contract/call-model';
import type { CallTarget, ForwardOptions } from '../contract/calls';
import { ownParty } from '../model/call';
import { canConnect } from '../rules/connect';
import { type CallContext, log, noReason } from './context';
import { getPickupSettings, ownDialoutSettings, ownForwardSettings } from './dialling';
import type { ending } from './ending';
import { followForwards } from './forwards';

/** Everything by which a call goes on somewhere else. */
export function forwarding(context: CallContext, endings: Pick<ReturnType<typeof ending>, 'hangup'>) {
  const { controller } = context.around;
  const begin = followForwards(context, endings);

  async function forwardToOtherDevice(call: Call): Promise<boolean> {
    const own = ownParty(call);
    const dialout = getPickupSettings(context);
    const request = CallActionForwardCallRequest.of({
      callId: own?.callId || call.callee?.callId,
      endPointIds: [...(own?.openEndPointIds ?? [])],
      targetRouteId: dialout.activeRouteId,
      targetPersonId: context.lists.viewer.personId,
      dialoutSettings: dialout,
      callForwardSettings: CallForwardSettings.of({ ignoreDnd: true, actionOnBusy: 'ForceCallWaiting' }),
    });
    return context.ask(request, (message = 'forward error') => message);
  }

  async function passOn(
    call: Call,
    request: CallActionForwardCallRequest,
    to: string,
    failure: string,
  ): Promise<boolean> {
    if (!(await context.ask(request, (message = noReason) => `${failure}: ${message}`))) return false;
    begin(context.latest(call), to);
    return true;
  }

  return {
    canConnect,
    forwards: context.forwards.all,

    async forwardCall(call: Call, to: CallTarget, options: ForwardOptions = {}): Promise<boolean> {
      const own = ownParty(context.latest(call));
      if (!own) return false;
      const request = CallActionForwardCallRequest.of({
        callId: own.callId,
        endPointIds: [...own.openEndPointIds],
        targetRouteId: to.routeId,
        targetPersonId: to.personId,
        targetNumber: to.number && PhonenumberHelper.readNumber(to.number),
        dialoutSettings: ownDialoutSettings(context),
        callForwardSettings: ownForwardSettings(context, options),
      });
      return passOn(call, request, options.name ?? to.number ?? '', 'Failed to forward call');
    },

    async forwardToAnsweringMachine(call: Call): Promise<boolean> {
      const own = ownParty(context.latest(call));
      if (!own) return false;
      const request = CallActionForwardCallRequest.of({
        callId: own.callId,
        endPointIds: [...own.openEndPointIds],
        targetAnsweringMachine: true,
      });
      const to = context.around.texts.getTranslation('call.forward.ownMachine');
      return passOn(call, request, to, 'Failed to forward call to answeringmachine');
    },

    async connectCalls(a: Call, b: Call): Promise<boolean> {
      const [first, second] = [context.latest(a), context.latest(b)];
      if (!canConnect(first, [second]))
        throw RejectionReason.internal('Need open own endpoint in call 1 and call 2');
      const request = CallActionConnectCallsRequest.of({
        callId1: first.callId,
        endPointId1: first.calls[0]?.myEndpointId,
        callId2: second.callId,
        endPointId2: second.calls[0]?.myEndpointId,
      });
      return context.ask(request, (message = 'connect error') => message);
    },

    /** Brings the user's own call to the device that is chosen now. */
    async moveToDevice(call: Call, type: MediaStreamType = 'Audio'): Promise<boolean> {
      const latest = context.latest(call);
      const { deviceType } = context;
      if (!latest.callActionInfo.canMoveToDevice || !deviceType) return false;
      log.i(`Move call ${latest.callId} to device type ${deviceType}`)();
      if (deviceType !== 'WebRTC') return forwardToOtherDevice(latest);
      await context.requireAudio();
      const leg = context.legOf(latest);
      if (leg) return controller.resume(leg.webrtcCallId, type);
      const { routeId } = ownParty(latest) ?? {};
      const phone = context.requirePhone('movetodevice');
      const isSilent = latest.callActionInfo.muteLocal && !context.quiet.has(latest);
      const muted = isSilent || context.muted.has(latest);
      await context.dialCode(phone, '*898*', latest.callId, { call: latest, type, routeId, muted });
      return true;
    },

    renegotiateActionForCall(callId: string, renegotiateAction: RenegotiateAction): Promise<boolean> {
      const request = CallActionRenegotiateRequest.of({ callId, renegotiateAction });
      return context.ask(request, (message = 'renegotiate error') => message);
    },
  };
}
