import { type Call, ConferenceCallHelper, type ParticipantDisplay } from '../../calls/contract/call-model';
import {
  type ActiveCallParticipants,
  callPartyDisplayToActiveCallParticipantData,
} from '../../webrtc/contract/active-call';

const isSame = (a: ParticipantDisplay, b: ParticipantDisplay) =>
  a.displayPersonId
    ? a.displayPersonId === b.displayPersonId
    : a.displayName === b.displayName && a.externalNumber === b.externalNumber;

/** Adds those of whom only the server tells, as their phones send nothing here. */
export function withConferenceMembers(
  participants: ActiveCallParticipants,
  { conferenceId }: Call,
  calls: readonly Call[] = [],
): ActiveCallParticipants {
  if (!conferenceId) return participants;
  const members = ConferenceCallHelper.getConferenceParticipants(
    calls.filter((call) => call.conferenceId === conferenceId),
  );
  const missing = members.filter(
    (party) =>
      !party.me &&
      party.status !== 'Closed' &&
      !party.serverParticipant?.conferenceDevice &&
      !participants.others.some(({ callParty }) => isSame(callParty, party)),
  );
  const added = missing.map((party) =>
    callPartyDisplayToActiveCallParticipantData(`${party.callId}-${party.caller}`, party),
  );
  return added.length ? { ...participants, others: [...participants.others, ...added] } : participants;
}
