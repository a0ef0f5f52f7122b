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
    const known = [...heard].find(isMeant);
    if (known) heard.delete(known);
    const id = `${callParty.callId}-${callParty.caller}`;
    return known ? { ...known, callParty } : callPartyDisplayToActiveCallParticipantData(id, callParty);
  });
  const others = [...heard].filter(
    // On a desk phone, the user has a call with the room itself.
    ({ callParty }) =>
      !callParty.pvxParticipant?.conferenceDevice && !members.some((party) => isSamePerson(callParty, party)),
  );
  return { ...participants, others: [...listed, ...others] };
}
