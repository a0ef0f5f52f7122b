/*
 * Checks that two entities naming each other stay in agreement, whichever side is changed: teams
 * with lines, and groups with users. The tests put one side and read the other at once, without
 * waiting, because these followers work within the put.
 */
import { expect, it } from 'vitest';
import { Group, Team } from '#api/messages/organisation';
import type { GroupRoute } from '#api/messages/routes';
import { User } from '#api/messages/users';
import { Server } from '../server';
import { groupId, supportLineId, supportTeamId } from './ids';
import { teamsOf } from './teams';

it('a team takes the calls of a line until one of them no longer names the other', () => {
  const { company } = new Server({ port: 0 });
  // Read anew at each call, since a put replaces the stored entity and an older reference would
  // show the old ids.
  const line = () => company.get('Route', supportLineId) as GroupRoute;
  const team = () => company.get('Team', supportTeamId) as Team;
  const teamIds = () => teamsOf(line(), company).map(({ id }) => id);

  company.put('Team', Team.of({ ...team(), routesIds: [] }));
  expect([teamIds(), line().voipRouteRings?.[0]?.teamsIds]).toEqual([[], []]);
  company.put('Team', Team.of({ ...team(), routesIds: [supportLineId] }));
  // The team has to be in two places of the line, in its own list and in its first ring.
  expect([teamIds(), line().voipRouteRings?.[0]?.teamsIds]).toEqual([[supportTeamId], [supportTeamId]]);

  company.put('Route', Object.assign(line().deepCopy(), { teamsIds: [], voipRouteRings: [] }));
  expect([teamIds(), team().routesIds]).toEqual([[], []]);
});

it('whoever is put into a group, or leaves it, reads so in their own form', () => {
  const { company } = new Server({ port: 0 });
  const [vertrieb, empfang] = [groupId('Vertrieb'), groupId('Empfang')];
  const group = () => company.get('Group', empfang) as Group;
  const [anna] = (company.all('User') as User[]).filter(({ loginName }) => loginName === 'anna');
  const { id = 0 } = anna ?? {};
  const groups = () => (company.get('User', id) as User).groupsIds;

  company.put('Group', Group.of({ ...group(), usersIds: [...(group().usersIds ?? []), id] }));
  // The order counts: a new id is added at the end, after the group the user already had.
  expect(groups()).toEqual([vertrieb, empfang]);
  company.put('User', User.of({ ...anna, groupsIds: [vertrieb] }));
  expect(group().usersIds).not.toContain(id);
});
