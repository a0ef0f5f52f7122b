import type { Call } from '#features/calls/contract/call-model';
import {
  type ActiveCallParticipants,
  callPartyDisplayToActiveCallParticipantData,
} from '#features/webrtc/contract/active-call';
import { isSamePerson, otherMembers } from '../shared/other-members';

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
  const listed = members.map((callParty) => {
    const known = participants.others.find((one) => isSamePerson(one.callParty, callParty));
    const id = `${callParty.callId}-${callParty.caller}`;
    return known ? { ...known, callParty } : callPartyDisplayToActiveCallParticipantData(id, callParty);
  });
  const others = participants.others.filter(
    ({ callParty }) => !members.some((party) => isSamePerson(callParty, party)),
  );
  return { ...participants, others: [...listed, ...others] };
}
