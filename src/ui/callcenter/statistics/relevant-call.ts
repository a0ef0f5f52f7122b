import type { Call, ParticipantDisplay } from '../../calls/contract/call-model';

type Party = ParticipantDisplay | undefined;

/** Whether a call runs on one of the lines and with one of the people; an empty list stands for all of them. */
export function relevantCall(
  call: Call,
  routeIds: readonly number[],
  agentIds: readonly number[],
  withInitialCallee: boolean,
): boolean {
  if (call.status === 'Closed') return false;
  const { caller, callee } = call;
  const first = withInitialCallee ? [callee?.initialCallee, callee?.serverParticipant?.initialCallee] : [];
  const parties = [caller, callee, caller?.serverParticipant, callee?.serverParticipant, ...first];
  const routes = parties.map((party) => Number(party?.routeId));
  const people = parties.flatMap((party) => party?.personIds ?? []);
  return (
    (!routeIds.length || routes.some((id) => routeIds.includes(id))) &&
    (!agentIds.length || people.some((id) => agentIds.includes(Number(id))))
  );
}

/** Since when it rings or somebody talks, on the server's clock. */
export const startOrOpenTime = (call: Call): number =>
  (call.openClientTime || call.startClientTime) - call.serverTimeDelta;

export const nameOfParty = (party: Party): string =>
  party?.displayName || party?.externalNumber || party?.internalNumber || '';
