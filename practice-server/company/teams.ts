import { Group, Team } from '#api/messages/organisation';
import { PersonPhoneStatusUpdate } from '#api/messages/phone-status';
import { type GroupRoute, VoipRouteRing } from '#api/messages/routes';
import { User } from '#api/messages/users';
import { EqualityHelper } from '#foundation/contract/equality';
import type { Entity, EntityStore } from '../entities/store';

const isPerson = (id: number | undefined) => !!id;

export const teamsOf = ({ teamsIds = [] }: GroupRoute, company: EntityStore): Team[] =>
  teamsIds.flatMap((id) => (company.get('Team', id) as Team | undefined) ?? []);

/** Who belongs to the team and takes its calls: whoever has left it with all devices doesn't. */
export function presentIn({ personsIds = [], devicesIds }: Team, company: EntityStore): number[] {
  const members = personsIds.filter(isPerson) as number[];
  // Nobody has chosen any devices yet.
  if (!devicesIds) return members;
  const owners = new Set(
    devicesIds.map(
      (id) => (company.get('Device', id) as { readonly personId?: number } | undefined)?.personId,
    ),
  );
  return members.filter((id) => owners.has(id));
}

const change = <Id>(ids: readonly Id[] = [], id: Id, belongs: boolean) => {
  const others = ids.filter((other) => other !== id);
  return belongs ? [...others, id] : others;
};

/** A line names its teams, and a team its lines: whoever changes one of them has changed both. */
function pairWithLines(company: EntityStore, { id = 0, routesIds = [] }: Team): void {
  for (const line of company.all('Route') as GroupRoute[]) {
    const belongs = routesIds.includes(line.id);
    if (belongs === !!line.teamsIds?.includes(id)) continue;
    const rings = line.voipRouteRings?.length ? line.voipRouteRings : [new VoipRouteRing()];
    const voipRouteRings = rings.map((ring, index) =>
      VoipRouteRing.of({ ...ring, teamsIds: change(ring.teamsIds, id, belongs && !index) }),
    );
    const teamsIds = change(line.teamsIds, id, belongs);
    company.put('Route', Object.assign(line.deepCopy(), { teamsIds, voipRouteRings }));
  }
}

/** Of everything of a kind, those that an entity names are to name it as well. */
function pair(
  company: EntityStore,
  kind: string,
  field: 'groupsIds' | 'routesIds' | 'usersIds',
  { id = 0 }: Entity,
  named: readonly (number | undefined)[] = [],
): void {
  for (const other of company.all(kind) as (Entity &
    Partial<Record<typeof field, (number | undefined)[]>>)[]) {
    const belongs = named.includes(Number(other.id));
    if (belongs === !!other[field]?.includes(Number(id))) continue;
    const ids = change(other[field], Number(id), belongs);
    company.put(kind, Object.assign(other.deepCopy(), { [field]: ids }));
  }
}

/** Whoever puts users into a group has given the group to the users. */
export function followGroups(company: EntityStore): void {
  company.onChange.on(({ kind, id }) => {
    const changed = company.get(kind, id);
    if (changed instanceof User) pair(company, 'Group', 'usersIds', changed, changed.groupsIds);
    if (changed instanceof Group) pair(company, 'User', 'groupsIds', changed, changed.usersIds);
  });
}

/** Colleagues see whose calls somebody takes. */
export function followTeams(company: EntityStore): void {
  const describe = () => {
    const teams = (company.all('Team') as Team[]).map((team) => ({
      id: team.id,
      present: presentIn(team, company),
    }));
    for (const phone of company.all('PersonPhoneStatus') as PersonPhoneStatusUpdate[]) {
      const bookedTeamIds = teams.flatMap(({ id, present }) => (present.includes(phone.id) ? id : []));
      if (!EqualityHelper.equals(bookedTeamIds, phone.bookedTeamIds ?? []))
        company.put('PersonPhoneStatus', PersonPhoneStatusUpdate.of({ ...phone, bookedTeamIds }));
    }
  };
  company.onChange.on(({ kind, id }) => {
    const changed = company.get(kind, id);
    if (kind === 'Route' && changed)
      pair(company, 'Team', 'routesIds', changed, (changed as GroupRoute).teamsIds);
    if (kind !== 'Team') return;
    if (changed) pairWithLines(company, changed as Team);
    describe();
  });
  describe();
}
