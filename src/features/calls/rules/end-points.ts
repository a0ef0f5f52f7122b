import { EndPointId } from '#api/messages/call-actions';
import type { ParticipantDisplay } from '../contract/call-model';

type Party = ParticipantDisplay | undefined;

/** How the server knows a party; if need be, as the one opposite the other party's end point. */
export function getEndPointId(party: Party, other: Party): EndPointId | undefined {
  return known(party, '') ?? known(other, '!');
}

function known(party: Party, prefix: string): EndPointId | undefined {
  const { endPointId: seat, callId: seatCall } = party?.pvxParticipant?.conferenceEndPoint ?? {};
  if (seat) return EndPointId.of({ callId: String(seatCall), endPointId: prefix + seat });
  const [open] = party?.openEndPointIds ?? [];
  return open ? EndPointId.of({ callId: party?.callId, endPointId: prefix + open }) : undefined;
}
