import type { ActiveCall, Data } from '#api/contract/messages';
import { EqualityHelper } from '#foundation/contract/equality';
import type { Call, ParticipantDisplay } from '../contract/call-model';
import { otherParty, ownParty } from '../model/call';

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

/** The user's own part in a conference: more than one call when they have merged them. */
export const ownCallsIn = (conferenceId: string | undefined, calls: readonly Call[]) =>
  calls.filter(
    (call) =>
      !!conferenceId &&
      call.conferenceId === conferenceId &&
      call.status === 'Open' &&
      !!ownParty(call)?.openEndPointIds.length,
  );

/** Only merged calls can go on without it; whoever has joined with one, or called the conference itself, would be alone. */
export function mergedCallsIn(conferenceId: string | undefined, calls: readonly Call[]): readonly Call[] {
  const own = ownCallsIn(conferenceId, calls);
  return own.length > 1 ? own.filter((call) => !otherParty(call)?.pvxParticipant?.conferenceDevice) : [];
}

export const canDissolveConference = (conferenceId: string | undefined, calls: readonly Call[]) =>
  mergedCallsIn(conferenceId, calls).length > 0;
