import type { Call, ParticipantDisplay } from '../contract/call-model';
import { ownParty } from './call';

const isRoom = (party: ParticipantDisplay | undefined) => !!party?.pvxParticipant?.conferenceDevice;
const ownRoom = (party: ParticipantDisplay | undefined) => party?.pvxParticipant?.bridgeConferenceId;
const inRoom = (party: ParticipantDisplay | undefined) => party?.pvxParticipant?.conferenceId;

/** Calls that belong together, as each member of a conference has a call of its own. */
export const ConferenceCallHelper = {
  isConferenceCall: ({ conferenceId }: Call) => !!conferenceId,

  filterConferenceCalls(calls: readonly Call[] = []): Map<string, readonly Call[]> {
    const conferences = Map.groupBy(
      calls.filter(ConferenceCallHelper.isConferenceCall),
      ({ conferenceId }) => conferenceId!,
    );
    return new Map(Array.from(conferences, ([id, members]) => [id, uniqueCalls(members)]));
  },

  /** Without those that the user has left. */
  filterConferenceCallIds(calls: readonly Call[] = []): string[] {
    const joined = calls.filter((call) => call.conferenceId && ownParty(call)?.status !== 'Closed');
    return [...new Set(joined.map(({ conferenceId }) => conferenceId!))];
  },

  getConferenceParticipants(calls: readonly Call[] = []): ParticipantDisplay[] {
    const members = calls
      .filter(ConferenceCallHelper.isConferenceCall)
      .flatMap(({ caller, callee }) => [
        inRoom(caller) && caller,
        inRoom(callee) && callee,
        ownRoom(caller) && !ownRoom(callee) && callee,
        ownRoom(callee) && !ownRoom(caller) && caller,
      ]);
    return [...new Set(members.filter((party) => !!party))];
  },

  /** The party that stands for the conference itself. */
  findConferenceRoomParticipant(calls: readonly Call[] = []): ParticipantDisplay | undefined {
    for (const { caller, callee } of calls.filter(ConferenceCallHelper.isConferenceCall)) {
      if (ownRoom(callee)) return callee;
      if (ownRoom(caller) || isRoom(caller)) return caller;
      if (isRoom(callee)) return callee;
    }
    return undefined;
  },
};

const uniqueCalls = (calls: readonly Call[]) =>
  calls.filter((call, i) => calls.findIndex(({ callId }) => callId === call.callId) === i);

/** Everybody in these calls, each line once; those from outside have none, and are all listed. */
export function callParticipants(calls: readonly Call[]): ParticipantDisplay[] {
  const lines = new Set<unknown>();
  return calls
    .flatMap(({ caller, callee }) => [caller, callee])
    .filter((party) => {
      const line = party?.pvxParticipant?.routeId ?? party?.routeId;
      const known = lines.has(line);
      if (Number(line) > 0) lines.add(line);
      return party && !known;
    }) as ParticipantDisplay[];
}
