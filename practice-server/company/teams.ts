import type { Team } from '#api/messages/organisation';
import { PersonPhoneStatusUpdate } from '#api/messages/phone-status';
import type { GroupRoute } from '#api/messages/routes';
import { EqualityHelper } from '#foundation/contract/equality';
import type { EntityStore } from '../entities/store';

const isPerson = (id: number | undefined) => !!id;

/** Either form says that they belong together. */
export const teamsOf = ({ id, teamsIds }: GroupRoute, company: EntityStore): Team[] =>
  (company.all('Team') as Team[]).filter(
    (team) => teamsIds?.includes(team.id) || team.routesIds?.includes(id),
  );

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
  company.onChange.on(({ kind }) => kind === 'Team' && describe());
  describe();
}
