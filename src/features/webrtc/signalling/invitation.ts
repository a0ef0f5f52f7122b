import type { Data, SipPhone } from '#api/contract/messages';
import { GuestInvite, Invite } from '#api/messages/call-signals';
import type { Description } from '../connection/web-rtc-connection';
import type { OutgoingCall } from '../contract/webrtc';
import type { Registration } from './registration';

/** Guests call whoever has invited them, and have no phone to call with. */
export function createInvitation(
  from: Data<SipPhone>,
  { routeId, targetNumber, callJustification }: OutgoingCall,
  offer: Description,
  guestDeviceId: Registration['guestDeviceId'],
): Invite | GuestInvite {
  if (guestDeviceId) return GuestInvite.of({ registeredDeviceId: guestDeviceId, ...offer });
  return Invite.of({
    deviceId: from.id,
    sourceRouteId: routeId,
    targetNumber,
    callJustification,
    ...offer,
  });
}
