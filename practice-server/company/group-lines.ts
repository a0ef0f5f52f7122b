import type { EntityId } from '#api/messages/envelope';
import type { Team } from '#api/messages/organisation';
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
    if (kind === 'Route') {
      routes = ofTeams();
      describe();
    } else if (kind === 'PersonPhoneStatus') describeSoon(id);
  });
  describe();
}

const membersOf = ({ teamsIds = [] }: GroupRoute, company: EntityStore): number[] =>
  teamsIds
    .flatMap((id) => (company.get('Team', id) as Team | undefined)?.personsIds ?? [])
    .filter((id) => !!id);

function statusOf(
  route: GroupRoute,
  members: number[],
  company: EntityStore,
  timestamp: number,
): RoutePhoneStatusUpdate {
  const phones = members.flatMap(
    (id) => (company.get('PersonPhoneStatus', id) as PersonPhoneStatusUpdate | undefined) ?? [],
  );
  const online = phones.filter((phone) => phone.online);
  const free = online.filter(({ talking, ringing, dnd }) => !talking && !ringing && !dnd);
  return RoutePhoneStatusUpdate.of({
    id: route.id,
    timestamp,
    routeStatus: free.length ? 'Online' : online.length ? 'Busy' : 'Offline',
    availableAgentCount: free.length,
    activeAgentCount: online.filter(({ talking, ringing }) => talking || ringing).length,
    dndAgentCount: online.filter(({ dnd }) => dnd).length,
    allAgentIds: members,
    routeDeviceStatuses: phones.map(({ id, talking, ringing, online: there, dnd }) =>
      RouteDeviceStatus.of({
        deviceId: phoneId({ id }),
        personId: id,
        fullDisplay: nameOf(company, id),
        talking,
        ringing,
        deviceStatus: there ? (dnd ? 'Dnd' : talking ? 'Busy' : 'Online') : 'Offline',
      }),
    ),
  });
}

function nameOf(company: EntityStore, personId: number): string | undefined {
  const person = company.get('Contact', personId);
  return person && displayOf(person).fullDisplay;
}
