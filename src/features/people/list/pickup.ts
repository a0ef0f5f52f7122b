import { inject } from '@angular/core';
import type { Data } from '#api/contract/messages';
import type { PersonPhoneStatusUpdate, RoutePhoneStatusUpdate } from '#api/messages/phone-status';
import { callHasCallId } from '#features/calls/contract/call-model';
import { CallControlService } from '#features/calls/contract/calls';
import { dataEventToSignal } from '#ui/frame/contract/signals';
import { PresenceService } from '../contract/presence';

type Status = Data<PersonPhoneStatusUpdate> | Data<RoutePhoneStatusUpdate>;

/** Tells which call can be taken over from somebody, if one rings there. Runs where `inject` works. */
export function injectPickup() {
  const calls = dataEventToSignal(inject(CallControlService).ownActiveCalls);
  const me = dataEventToSignal(inject(PresenceService).onOwnGlobalPersonPresence);
  const isMine = (status: Status | undefined) => !!status?.id && status.id === me()?.personId;
  return {
    isMine,
    callIdOf(status: Status | undefined): string | undefined {
      const { ringingIncomingCall, pickupAllowed, pickupCallId: id } = status ?? {};
      if (!ringingIncomingCall || !pickupAllowed || !id) return undefined;
      const own = calls()?.calls.find((call) => callHasCallId(call, id));
      // Whoever calls somebody would only reach himself, and what rings here, too, is simply answered.
      return own && (!isMine(status) || own.personalCallDirection === 'Source') ? undefined : id;
    },
  };
}
