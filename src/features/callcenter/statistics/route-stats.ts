import type { Data } from '#api/contract/messages';
import type { RoutePhoneStatusUpdate } from '#api/messages/phone-status';
import type { Call } from '#features/calls/contract/call-model';
import type { RoutePresence } from '#features/people/contract/presence';
import type { CustomCountResults } from './custom-counts';
import type { Figures } from './figures';
import { startOrOpenClientTime } from './relevant-call';

export type VoipStatusSimple = 'Offline' | 'Online' | 'Busy' | 'Ringing';

/** Who could answer on a line right now, and who waits there. */
export interface RouteState {
  readonly status: VoipStatusSimple;
  readonly displayName: string;
  readonly displayNumber?: string;
  readonly longestWaitingCallStart?: number;
  /** Absent until the server has told them. */
  readonly agents?: AgentCounts;
}

/** How many people of a line do what. */
export type AgentCounts = Readonly<Record<'available' | 'active' | 'reworking' | 'dnd', number>>;

export interface LiveCallCount {
  readonly outgoingCalls: number;
  readonly incomingRingingCalls: number;
  readonly incomingOpenCalls: number;
  /** On the server's clock; absent when nobody waits. */
  readonly waitingSince?: number;
}

/** Everything that dashboards show of one line. A change makes a new object. */
export interface RouteStats {
  readonly routeId: number;
  /** Absent until the server has told them: before, nobody knows that there are none. */
  readonly figures?: Figures;
  readonly counts: CustomCountResults;
  readonly state: RouteState;
  /** Absent as long. */
  readonly live?: LiveCallCount;
}

export const emptyRouteStats = (routeId: number): RouteStats => ({
  routeId,
  counts: {},
  state: { status: 'Offline', displayName: '' },
});

export function routeStateOf(presence: RoutePresence): RouteState {
  const { phoneStatus, displayName, internalNumber, numbers } = presence;
  return {
    status: getCurrentVoipStatusSimple(phoneStatus),
    displayName,
    displayNumber: internalNumber || numbers[0] || undefined,
    ...(phoneStatus && {
      longestWaitingCallStart: phoneStatus.ringingIncomingSince || undefined,
      agents: {
        available: phoneStatus.availableAgentCount,
        active: phoneStatus.activeAgentCount,
        reworking: phoneStatus.reworkingAgentCount,
        dnd: phoneStatus.dndAgentCount,
      },
    }),
  };
}

function getCurrentVoipStatusSimple(status: Data<RoutePhoneStatusUpdate> | undefined): VoipStatusSimple {
  if (!status) return 'Offline';
  if (status.ringing) return 'Ringing';
  if (status.talking) return 'Busy';
  switch (status.routeStatus) {
    case 'Online':
    case 'Redirected':
    case 'RedirectedExternal':
    case 'AnsweringMachine':
      return 'Online';
    case 'Dnd':
    case 'Busy':
    case 'BusyReworking':
      return 'Busy';
    default:
      return 'Offline';
  }
}

/** The line itself knows best; some servers tell it for single phones only. */
export const waitingSince = ({ state, live }: RouteStats): number | undefined =>
  state.longestWaitingCallStart ?? live?.waitingSince;

/** Whoever is called from here is not one who waits, but somebody talks to them like to all others. */
export function countLiveCalls(calls: readonly Call[], routeId: number): LiveCallCount {
  const running = calls.filter(({ status }) => status !== 'Closed');
  const outgoing = running.filter(({ caller }) => Number(caller?.routeId) === routeId);
  const incoming = running.filter((call) => !outgoing.includes(call));
  const waiting = incoming.filter(({ status }) => status === 'Connecting');
  return {
    outgoingCalls: outgoing.length,
    incomingRingingCalls: waiting.length,
    waitingSince: waiting.length ? Math.min(...waiting.map(startOrOpenClientTime)) : undefined,
    incomingOpenCalls: running.filter(({ status }) => status === 'Open').length,
  };
}
