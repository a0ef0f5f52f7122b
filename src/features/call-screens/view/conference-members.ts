import type { Call } from '#features/calls/contract/call-model';
import {
  type ActiveCallParticipants,
  callPartyDisplayToActiveCallParticipantData,
} from '#features/webrtc/contract/active-call';
import { isSamePerson, otherMembers } from '../shared/other-members';

/** Adds those of whom only the server tells, as their phones send nothing here. */
export function withConferenceMembers(
  participants: ActiveCallParticipants,
  { conferenceId }: Call,
  calls: readonly Call[] = [],
): ActiveCallParticipants {
  if (!conferenceId) return participants;
  const members = otherMembers(calls.filter((call) => call.conferenceId === conferenceId));
  const added = members
    .filter((party) => !participants.others.some(({ callParty }) => isSamePerson(callParty, party)))
    .map((party) => callPartyDisplayToActiveCallParticipantData(`${party.callId}-${party.caller}`, party));
  return added.length ? { ...participants, others: [...participants.others, ...added] } : participants;
}
