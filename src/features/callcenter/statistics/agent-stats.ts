import type { Data } from '#api/contract/messages';
import type { RouteDeviceStatus } from '#api/messages/phone-status';
import type { PersonPresence } from '#features/people/contract/presence';
import { writtenMessage } from '#features/people/contract/status-messages';
import type { CcAgentsConfigItem } from '../model/items';
import type { CurrentAgentStatus } from '../model/user-config';
import { type Figures, mergeFigures, noFigures, plainMean } from './figures';
import { type AgentCall, byUrgency } from './relevant-call';

/** What a person is doing, whatever the line. */
export interface AgentState {
  readonly agentDisplayName: string;
  readonly agentStatus: CurrentAgentStatus;
  readonly dndMsg?: string;
  /** On the server's clock, as all times here. */
  readonly busyReworkingUntilMs?: number;
  readonly currentProfileName?: string;
  readonly currentProfileSince?: number;
  readonly bookInTeamIds: readonly number[];
  readonly superiorId?: number;
  readonly groupIds: readonly number[];
  readonly callParticipantRingingSince?: number;
  readonly callParticipantTakingSince?: number;
}

/** One person on one line. A change makes a new object. */
export interface AgentStats {
  readonly agentId: number;
  readonly routeId: number;
  readonly figures: Figures;
  readonly state: AgentState;
  /** The person's phones on this line. */
  readonly devices: readonly Data<RouteDeviceStatus>[];
  /** The one that counts, of all that the person has there. */
  readonly call?: AgentCall;
}

/** One person on all lines together. */
export interface MergedAgentStats extends Pick<AgentStats, 'agentId' | 'state' | 'figures' | 'call'> {
  readonly routes: readonly AgentStats[];
  /** The line that says what they are doing: whoever takes calls on one of them is there. */
  readonly onRoute: AgentStats;
}

export const emptyAgentStats = (agentId: number, routeId: number): AgentStats => ({
  agentId,
  routeId,
  figures: noFigures,
  state: { agentDisplayName: '', agentStatus: 'offline', bookInTeamIds: [], groupIds: [] },
  devices: [],
});

// Whoever is busy without an end has a date in the far future.
const noEnd = Date.UTC(2050, 0, 1);

const statuses = {
  Online: 'available',
  Dnd: 'dnd',
  Talking: 'active',
  BusyReworking: 'reworking',
  Offline: 'offline',
  Unknown: 'offline',
} as const satisfies Record<PersonPresence['simplePhoneStatus'], CurrentAgentStatus>;

export function agentStateOf(person: PersonPresence): AgentState {
  const { phoneStatus: phone, vcard, displayName, simplePhoneStatus, ringingStatus } = person;
  const status = statuses[simplePhoneStatus];
  const rings = ringingStatus && (status === 'available' || status === 'offline');
  const base = {
    agentDisplayName: displayName,
    agentStatus: rings ? 'active' : status,
    bookInTeamIds: [],
    superiorId: vcard?.superiorId || undefined,
    groupIds: vcard?.groupIds?.flatMap((id) => id || []) ?? [],
  } as const;
  if (!phone) return base;
  const { busyUntil, busyWhileTalking } = phone;
  return {
    ...base,
    dndMsg: phone.dnd ? writtenMessage(phone.message) : undefined,
    busyReworkingUntilMs: busyWhileTalking && busyUntil > 0 && busyUntil < noEnd ? busyUntil : undefined,
    currentProfileName: phone.profileName || undefined,
    currentProfileSince: phone.profileSinceDate || undefined,
    bookInTeamIds: phone.bookedTeamIds ?? [],
    callParticipantRingingSince: phone.ringingIncomingSince || undefined,
    callParticipantTakingSince: phone.talkingSince || undefined,
  };
}

const priority = ['BusyReworking', 'Online', 'Busy', 'Dnd', 'Offline'] as const;

/** A redirected phone ranks before all others: calls reach somebody there. */
const rankOf = ({ deviceStatus }: Data<RouteDeviceStatus>) =>
  (priority as readonly unknown[]).indexOf(deviceStatus);

/** The phone that tells most about whether the person can answer. */
function strongestDevice(devices: readonly Data<RouteDeviceStatus>[]): Data<RouteDeviceStatus> | undefined {
  const messageOf = ({ message }: Data<RouteDeviceStatus>) => writtenMessage(message) ?? '';
  return [...devices].sort((a, b) => rankOf(a) - rankOf(b) || messageOf(b).localeCompare(messageOf(a)))[0];
}

const deviceStatuses = {
  AnsweringMachine: 'available',
  Redirected: 'available',
  RedirectedExternal: 'available',
  Online: 'available',
  Busy: 'dnd',
  Dnd: 'dnd',
  BusyReworking: 'reworking',
  Offline: 'offline',
} as const satisfies Record<NonNullable<RouteDeviceStatus['deviceStatus']>, CurrentAgentStatus>;

// The largest number of 64 bits, as far as a floating point number holds it.
const untilTheCallEnds = 2 ** 63;

/** What the person is doing as far as this line goes, where others may be switched off. */
export function statusOnRoute({ state, devices }: AgentStats): CurrentAgentStatus {
  if (state.busyReworkingUntilMs) return 'reworking';
  const device = strongestDevice(devices);
  if (!device?.deviceStatus || device.deviceStatus === 'Offline') return 'offline';
  if (device.talking || device.ringing || device.busyUntil >= untilTheCallEnds) return 'active';
  return deviceStatuses[device.deviceStatus];
}

export function routeDndMsg({ devices }: AgentStats): string | undefined {
  const device = strongestDevice(devices);
  return device?.deviceStatus === 'Dnd' ? writtenMessage(device.message) : undefined;
}

/** Calls of this line reach the person somewhere else, or a voice mail. */
export const routeRedirected = ({ devices }: AgentStats): boolean =>
  devices.length > 0 && devices.every((device) => rankOf(device) < 0);

const presence = [
  'active',
  'reworking',
  'available',
  'dnd',
  'offline',
] as const satisfies CurrentAgentStatus[];

function byPresence(a: AgentStats, b: AgentStats): number {
  const rank = (agent: AgentStats) => presence.indexOf(statusOnRoute(agent));
  return rank(a) - rank(b) || Number(routeRedirected(a)) - Number(routeRedirected(b));
}

/** Whether a box is about this person at all; an empty list leaves nobody out. */
export function isMeant(
  { superiorId, groupIds }: AgentState,
  wanted: Pick<CcAgentsConfigItem, 'superiorIds' | 'groupIds'>,
): boolean {
  const hasSuperior = !wanted.superiorIds.length || wanted.superiorIds.includes(superiorId ?? 0);
  return hasSuperior && (!wanted.groupIds.length || groupIds.some((id) => wanted.groupIds.includes(id)));
}

/** One entry for each person, in the order of their names. */
export function mergeStats(all: readonly AgentStats[]): readonly MergedAgentStats[] {
  return [...Map.groupBy(all, ({ agentId }) => agentId).values()]
    .map((routes) => {
      const { agentId, state } = routes[0]!;
      const [call] = routes.flatMap((route) => route.call ?? []).sort(byUrgency);
      const figures = mergeFigures(
        routes.map((route) => route.figures),
        plainMean,
      );
      return { agentId, state, routes, onRoute: routes.toSorted(byPresence)[0]!, call, figures };
    })
    .sort(byName);
}

const byLocale = new Intl.Collator().compare;

/** Whoever has no name yet comes last. */
export function byName(a: Pick<AgentStats, 'state'>, b: Pick<AgentStats, 'state'>): number {
  const [first, second] = [a.state.agentDisplayName, b.state.agentDisplayName];
  if (!first || !second) return Number(!first) - Number(!second);
  return byLocale(first, second);
}
