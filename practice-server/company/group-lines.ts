import type { EntityId } from '#api/messages/envelope';
import {
  type PersonPhoneStatusUpdate,
  RouteDeviceStatus,
  RoutePhoneStatusUpdate,
} from '#api/messages/phone-status';
import { GroupRoute } from '#api/messages/routes';
import type { Clock } from '#foundation/clock';
import { displayOf } from '../entities/displays';
import type { EntityStore } from '../entities/store';
import { gather } from '../queries/gather';
import { phoneId } from './ids';
import { presentIn, teamsOf } from './teams';

/** The lines of teams show how many of their people could take a call. */
export function followGroupLines(company: EntityStore, clock: Clock): void {
  const ofTeams = () => company.all('Route').filter((route) => route instanceof GroupRoute);
  let routes = ofTeams();
  const describe = (personIds?: ReadonlySet<EntityId>) => {
    for (const route of routes) {
      const members = membersOf(route, company);
      if (personIds && !members.some((id) => personIds.has(id))) continue;
      company.put('RoutePhoneStatus', statusOf(route, members, company, clock.now()));
    }
  };
  const describeSoon = gather(describe);
  company.onChange.on(({ kind, id }) => {
    if (kind === 'Route' || kind === 'Team') {
      routes = ofTeams();
      describe();
    } else if (kind === 'PersonPhoneStatus') describeSoon(id);
  });
  describe();
}

const membersOf = (route: GroupRoute, company: EntityStore): number[] =>
  teamsOf(route, company)
    .flatMap(({ personsIds = [] }) => personsIds)
    .filter((id) => !!id);

type Activity = 'away' | 'active' | 'dnd' | 'reworking' | 'free';

/** Each person is one thing at a time. */
function activityOf({ online, talking, ringing, dnd, busyUntil }: PersonPhoneStatusUpdate): Activity {
  if (!online) return 'away';
  if (talking || ringing) return 'active';
  return dnd ? 'dnd' : busyUntil ? 'reworking' : 'free';
}

const deviceStatuses = {
  away: 'Offline',
  active: 'Online',
  dnd: 'Dnd',
  reworking: 'BusyReworking',
  free: 'Online',
} as const;

function statusOf(
  route: GroupRoute,
  members: number[],
  company: EntityStore,
  timestamp: number,
): RoutePhoneStatusUpdate {
  const phones = teamsOf(route, company)
    .flatMap((team) => presentIn(team, company))
    .flatMap((id) => (company.get('PersonPhoneStatus', id) as PersonPhoneStatusUpdate | undefined) ?? []);
  const count = (wanted: Activity) => phones.filter((phone) => activityOf(phone) === wanted).length;
  return RoutePhoneStatusUpdate.of({
    id: route.id,
    timestamp,
    routeStatus: count('free') ? 'Online' : count('away') < phones.length ? 'Busy' : 'Offline',
    availableAgentCount: count('free'),
    activeAgentCount: count('active'),
    dndAgentCount: count('dnd'),
    reworkingAgentCount: count('reworking'),
    allAgentIds: members,
    routeDeviceStatuses: phones.map((phone) =>
      RouteDeviceStatus.of({
        deviceId: phoneId(phone),
        personId: phone.id,
        fullDisplay: nameOf(company, phone.id),
        talking: phone.talking,
        ringing: phone.ringing,
        deviceStatus: phone.talking ? 'Busy' : deviceStatuses[activityOf(phone)],
      }),
    ),
  });
}

function nameOf(company: EntityStore, personId: number): string | undefined {
  const person = company.get('Contact', personId);
  return person && displayOf(person).fullDisplay;
}
