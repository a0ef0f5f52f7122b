import {
  type Call,
  ConferenceCallHelper,
  type ParticipantDisplay,
} from '#features/calls/contract/call-model';

export const isSamePerson = (a: ParticipantDisplay, b: ParticipantDisplay) =>
  a.displayPersonId
    ? a.displayPersonId === b.displayPersonId
    : a.displayName === b.displayName && a.externalNumber === b.externalNumber;

export const isSameConference = (a: Call, b: Call) => !!a.conferenceId && a.conferenceId === b.conferenceId;

/** With whom the user is in a conference; whoever has called several of the others is there only once. */
export function otherMembers(calls: readonly Call[]): readonly ParticipantDisplay[] {
  const members = ConferenceCallHelper.getConferenceParticipants(calls).filter(
    ({ me, status, pvxParticipant }) => !me && status !== 'Closed' && !pvxParticipant?.conferenceDevice,
  );
  return members.filter((party, i) => members.findIndex((other) => isSamePerson(other, party)) === i);
}
