import type { Call, ParticipantDisplay } from '#features/calls/contract/call-model';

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
  const reached = withInitialCallee
    ? [callee, callee?.initialCallee, callee?.pvxParticipant?.initialCallee]
    : [];
  const parties = [callee?.pvxParticipant ?? callee, ...reached, caller?.pvxParticipant ?? caller];
  const routes = [...parties, caller].map((party) => Number(party?.routeId));
  const people = parties.flatMap((party) => party?.personIds ?? []);
  return (
    (!routeIds.length || routes.some((id) => routeIds.includes(id))) &&
    (!agentIds.length || people.some((id) => agentIds.includes(Number(id))))
  );
}

/** Since when it rings or somebody talks, on the server's clock. */
export const startOrOpenClientTime = (call: Call): number =>
  (call.openClientTime || call.startClientTime) - call.serverTimeDelta;

export const nameOfParty = (party: Party): string =>
  party?.displayName || party?.externalNumber || party?.internalNumber || '';

/** Whether the phones of this person ring or talk right now, and not just could have. */
const takesPart = (party: Party, agentId: number): boolean =>
  (party?.pvxParticipant?.activePersonIds ?? party?.personIds ?? []).some((id) => Number(id) === agentId);

export interface AgentCall {
  /** Of the other side. */
  readonly name: string;
  readonly isOpen: boolean;
  /** On the server's clock. */
  readonly since: number;
}

/** Whoever talks is not disturbed by what else rings. */
export const byUrgency = (a: AgentCall, b: AgentCall): number =>
  Number(b.isOpen) - Number(a.isOpen) || a.since - b.since;

/** What somebody is busy with on a line. */
export function currentCallOf(
  calls: readonly Call[],
  agentId: number,
  routeId: number,
): AgentCall | undefined {
  return calls
    .filter(({ caller, callee }) => takesPart(caller, agentId) || takesPart(callee, agentId))
    .filter((call) => relevantCall(call, [routeId], [agentId], true))
    .map((call) => ({
      name: nameOfParty(takesPart(call.callee, agentId) ? call.caller : call.callee),
      isOpen: call.status === 'Open',
      since: startOrOpenClientTime(call),
    }))
    .sort(byUrgency)[0];
}
