import { CallActionInitiateCallRequest, DialoutSettings } from '#api/messages/call-actions';
import { RejectionReason } from '#foundation/contract/errors';
import { EventDispatcher } from '#foundation/contract/events';
import { PhonenumberHelper } from '#foundation/contract/phone-numbers';
import type { CallOptions, CallTarget } from '../contract/calls';
import { nameOfEntity } from '../model/known-names';
import { getCallForwardSettings, getDialoutSettings } from '../rules/dial-settings';
import { ownCallsIn } from '../rules/end-conference';
import { type CallContext, log } from './context';

export function dialling(context: CallContext) {
  const { around } = context;
  const { rights, texts } = around;
  const onRemoteCallInitiated = new EventDispatcher();

  const nameOf = (type: 'Contact' | 'Route', id: number) =>
    around.displays && nameOfEntity(around.displays, type, id);

  async function callFromHere(number: string, target: CallTarget, options: CallOptions): Promise<void> {
    const { personId = 0, routeId = 0 } = target;
    await context.requireAudio();
    // Whoever comes into a conference from another device, too, is as muted as there.
    const there = ownCallsIn(number, context.lists.ownActiveCalls.value?.calls ?? []);
    await context.callWith(context.requirePhone('initiate'), {
      routeId: context.activeRouteId,
      targetNumber: number,
      type: options.type ?? 'Audio',
      muted: there.some(context.muted.has),
      dialledNumber: number,
      displayName: nameOf(personId ? 'Contact' : 'Route', personId || routeId),
      callScreenCallId: options.callScreenCallId,
      callJustification: options.justification,
    });
  }

  async function callByServer(target: CallTarget, { onBusy, justification }: CallOptions): Promise<void> {
    const request = CallActionInitiateCallRequest.of({
      targetRouteId: target.routeId,
      targetPersonId: target.personId,
      targetNumber: target.number,
      dialoutSettings: ownDialoutSettings(context),
      callForwardSettings: ownForwardSettings(context, { onBusy }),
      callJustification: justification,
    });
    await context.ask(request, (message) => message ?? 'initiate error');
    onRemoteCallInitiated.trigger();
  }

  return {
    onRemoteCallInitiated: onRemoteCallInitiated.expose(),

    async initiateCall(target: CallTarget, options: CallOptions = {}): Promise<void> {
      const { device = context.deviceType, justification: reason } = options;
      if (device === 'WebRTC' && context.deviceType !== 'WebRTC') {
        throw RejectionReason.internal("Can't initiate call with WebRTC while WebRTC is not selected");
      }
      const justification = reason && `${texts.getTranslation('call-justification')} ${reason}`;
      const number = target.number && PhonenumberHelper.readNumber(target.number);
      try {
        // Persons and lines without a number are known to the server alone.
        if (device === 'WebRTC' && number) await callFromHere(number, target, { ...options, justification });
        else await callByServer({ ...target, number }, { ...options, justification });
      } catch (error) {
        log.reason('Initiate call', error)();
        throw error;
      }
    },

    /** Plays an announcement to whoever is to help, without a sound on this side. */
    async silentEmergencyCall(soundFileId: number, number: string, activeRouteId: number): Promise<void> {
      if (!(soundFileId > 0))
        throw RejectionReason.internal("Can't initiate silent emergency call without soundfile id");
      if (!number)
        throw RejectionReason.internal("Can't initiate silent emergency call without target number");
      const dialout = DialoutSettings.of({
        dialoutNumberActive: true,
        dialoutNumber: number,
        activeRouteId: rights.hasRight('EditOwnVoipProfiles') ? activeRouteId : 0,
      });
      await context.ask(
        CallActionInitiateCallRequest.of({
          targetNumber: `MediaFile${soundFileId}`,
          dialoutSettings: dialout,
        }),
        (message) => message ?? 'Failed to initiate silent emergency call',
      );
    },
  };
}

export const ownDialoutSettings = ({ around: { settings, callSettings, controller } }: CallContext) =>
  getDialoutSettings(
    settings.callDeviceSettings.value,
    callSettings.value?.dialoutSettings,
    controller.registeredDeviceIds.value,
  );

/** For calls that come to the user rather than from there. */
export function getPickupSettings(context: CallContext): DialoutSettings {
  return DialoutSettings.of({ ...ownDialoutSettings(context), activeRouteId: context.activeRouteId });
}

/** Only some users may decide what happens elsewhere. */
export const ownForwardSettings = (
  { around: { rights, callSettings } }: CallContext,
  change: Parameters<typeof getCallForwardSettings>[1],
) =>
  rights.hasRight('VoipVipFeatures')
    ? getCallForwardSettings(callSettings.value?.callForwardSettings, change)
    : undefined;
