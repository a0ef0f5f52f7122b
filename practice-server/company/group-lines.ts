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
import { phoneId } from './ids';

/** The lines of teams show how many of their people could take a call. */
export function followGroupLines(company: EntityStore, clock: Clock): void {
  const describe = () => {
    for (const route of company.all('Route')) {
      if (route instanceof GroupRoute) company.put('RoutePhoneStatus', statusOf(route, company, clock.now()));
    }
  };
  company.onChange.on(({ kind }) => {
    if (kind === 'PersonPhoneStatus') describe();
  });
  describe();
}

function statusOf(route: GroupRoute, company: EntityStore, timestamp: number): RoutePhoneStatusUpdate {
  const teams = route.teamsIds?.map((id) => company.get('Team', id) as Team | undefined) ?? [];
  const members = teams.flatMap((team) => team?.personsIds ?? []);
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
