import {
  type Call,
  ConferenceCallHelper,
  type ParticipantDisplay,
} from '#features/calls/contract/call-model';
import { PhonenumberHelper } from '#foundation/contract/phone-numbers';

const numberOf = ({ externalNumber, internalNumber }: ParticipantDisplay) => externalNumber || internalNumber;

/** A name can be known on one side only, from the user's own address book; who hides the number can be anybody. */
export function isSamePerson(a: ParticipantDisplay, b: ParticipantDisplay): boolean {
  if (a.displayPersonId) return a.displayPersonId === b.displayPersonId;
  const [one, two] = [numberOf(a), numberOf(b)];
  if (one && two) return PhonenumberHelper.isNumberMatch(one, two);
  return !!a.displayName && a.displayName === b.displayName;
}

export const isSameConference = (a: Call, b: Call) => !!a.conferenceId && a.conferenceId === b.conferenceId;

/** With whom the user is in a conference; a colleague who has called several of the others is there only once. */
export function otherMembers(calls: readonly Call[]): readonly ParticipantDisplay[] {
  const members = ConferenceCallHelper.getConferenceParticipants(calls).filter(
    ({ me, status, pvxParticipant }) => !me && status !== 'Closed' && !pvxParticipant?.conferenceDevice,
  );
  const isOutside = ({ displayPersonId, internal }: ParticipantDisplay) => !displayPersonId && !internal;
  return members.filter(
    (party, i) => isOutside(party) || members.findIndex((other) => isSamePerson(other, party)) === i,
  );
}
