import type { Call } from '#features/calls/contract/call-model';
import {
  type ActiveCallParticipant,
  type ActiveCallParticipants,
  callPartyDisplayToActiveCallParticipantData,
} from '#features/webrtc/contract/active-call';
import { isSamePerson, otherMembers } from './other-members';

/**
 * Everybody in a conference, always in the same order and with the call through which they take part, as only the list of
 * calls tells it; those who send nothing here are known from it alone.
 */
export function withConferenceMembers(
  participants: ActiveCallParticipants,
  { conferenceId }: Call,
  calls: readonly Call[] = [],
): ActiveCallParticipants {
  if (!conferenceId) return participants;
  const members = otherMembers(calls.filter((call) => call.conferenceId === conferenceId));
  const heard = new Set(participants.others);
  const listed = members.map((callParty) => {
    const isMeant = (one: ActiveCallParticipant) =>
      isSamePerson(one.callParty, callParty) || (one.callParty.anonymous && callParty.anonymous);
    const found = [...heard].filter(isMeant);
    // Somebody can be there with a second device, to show something from it.
    const devices = callParty.displayPersonId ? found : found.slice(0, 1);
    const known =
      devices.find(({ mediaTracks }) => mediaTracks?.videoVisible || mediaTracks?.screenVisible) ??
      devices.at(-1);
    for (const device of devices) heard.delete(device);
    const id = `${callParty.callId}-${callParty.caller}`;
    return known ? { ...known, callParty } : callPartyDisplayToActiveCallParticipantData(id, callParty);
  });
  const own = participants.me?.callParty.displayPersonId;
  const others = [...heard].filter(
    // On a desk phone, the user has a call with the room itself, and may be there with another device as well.
    ({ callParty }) =>
      !callParty.pvxParticipant?.conferenceDevice &&
      (!own || callParty.displayPersonId !== own) &&
      !members.some((party) => isSamePerson(callParty, party)),
  );
  return { ...participants, others: [...listed, ...others] };
}
