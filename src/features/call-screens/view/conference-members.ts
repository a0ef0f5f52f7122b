import type { Call } from '#features/calls/contract/call-model';
import {
  type ActiveCallParticipants,
  callPartyDisplayToActiveCallParticipantData,
} from '#features/webrtc/contract/active-call';
import { isSamePerson, otherMembers } from '../shared/other-members';

/**
 * Everybody in a conference with the call through which they take part, which only the list of calls tells; those who
 * send nothing here are known from it alone.
 */
export function withConferenceMembers(
  participants: ActiveCallParticipants,
  { conferenceId }: Call,
  calls: readonly Call[] = [],
): ActiveCallParticipants {
  if (!conferenceId) return participants;
  const members = otherMembers(calls.filter((call) => call.conferenceId === conferenceId));
  const { others } = participants;
  return {
    ...participants,
    others: [
      ...others.map((one) => {
        const callParty = members.find((party) => isSamePerson(one.callParty, party)) ?? one.callParty;
        return { ...one, callParty };
      }),
      ...members
        .filter((party) => !others.some(({ callParty }) => isSamePerson(callParty, party)))
        .map((party) =>
          callPartyDisplayToActiveCallParticipantData(`${party.callId}-${party.caller}`, party),
        ),
    ],
  };
}
