import { expect, it } from 'vitest';
import { Team } from '#api/messages/organisation';
import type { GroupRoute } from '#api/messages/routes';
import { Server } from '../server';
import { supportLineId, supportTeamId } from './ids';
import { teamsOf } from './teams';

it('a team takes the calls of a line until one of them no longer names the other', () => {
  const { company } = new Server({ port: 0 });
  const line = () => company.get('Route', supportLineId) as GroupRoute;
  const team = () => company.get('Team', supportTeamId) as Team;
  const teamIds = () => teamsOf(line(), company).map(({ id }) => id);

  company.put('Team', Team.of({ ...team(), routesIds: [] }));
  expect([teamIds(), line().voipRouteRings?.[0]?.teamsIds]).toEqual([[], []]);
  company.put('Team', Team.of({ ...team(), routesIds: [supportLineId] }));
  expect([teamIds(), line().voipRouteRings?.[0]?.teamsIds]).toEqual([[supportTeamId], [supportTeamId]]);

  company.put('Route', Object.assign(line().deepCopy(), { teamsIds: [], voipRouteRings: [] }));
  expect([teamIds(), team().routesIds]).toEqual([[], []]);
});
