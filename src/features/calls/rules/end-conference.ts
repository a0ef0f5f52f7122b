import type { ActiveCall, Data } from '#api/contract/messages';
import { EqualityHelper } from '#foundation/contract/equality';
import type { ParticipantDisplay } from '../contract/call-model';

const isInConference = (party: ParticipantDisplay | undefined) =>
  !!(party?.pvxParticipant?.bridgeConferenceId || party?.pvxParticipant?.conferenceId);
const owns = (party: ParticipantDisplay | undefined) =>
  party?.pvxParticipant?.conferenceEndPoint?.role === 'Administrator';

/** Whether the user may send everybody home. */
export function canEndConference(
  { allowHangup, participants = [] }: Data<ActiveCall>,
  parties: readonly (ParticipantDisplay | undefined)[],
  administrator: boolean,
): boolean {
  if (administrator) return parties.some(isInConference);
  const own = parties.find((party) => party?.me);
  const hasOthers = participants.some(
    (participant) =>
      !participant.conferenceDevice && !EqualityHelper.equals(participant, own?.pvxParticipant),
  );
  return allowHangup && (own ? owns(own) && hasOthers : parties.some(owns));
}
