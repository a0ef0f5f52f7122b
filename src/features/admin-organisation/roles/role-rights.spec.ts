import { expect, it } from 'vitest';
import { RightsGroup, RoleDetails, UserRightIncludes } from '#api/messages/roles';
import { summaryOf, withLoss, withNamedRights, withSelection } from './role-rights';

const calls = RightsGroup.of({
  name: 'calls',
  allRight: 'ReadAllVoipCalls',
  tenantRight: 'ReadTenantVoipCalls',
  companyRight: 'ReadCompanyVoipCalls',
  groupRight: 'ReadGroupVoipCalls',
});
const video = RightsGroup.of({ name: 'video', right: 'VideoCalls' });
const roles = RoleDetails.of({
  rightsGroups: [calls, video],
  labelByUserRight: new Map([['ReadTenantVoipCalls', 'Anrufe des Mandanten']]),
  includes: [UserRightIncludes.of({ userRight: 'CreateUsers', included: ['VideoCalls'] })],
});

it('a wide right brings the narrower ones, and leaves alone what the client does not know', () => {
  const held = new Set(['ReadAllVoipCalls', 'NewInTheServer']);
  expect([...withSelection(held, calls, 'ReadCompanyVoipCalls')]).toEqual([
    'NewInTheServer',
    'ReadCompanyVoipCalls',
    'ReadGroupVoipCalls',
  ]);
  expect([...withLoss(new Set(), calls, 'ReadTenantVoipCalls')]).toEqual([
    'ReadAllVoipCalls',
    'ReadTenantVoipCalls',
  ]);
});

it.each<[string, string, readonly string[], readonly string[]]>([
  [
    'a label',
    'Anrufe des Mandanten',
    [],
    ['ReadTenantVoipCalls', 'ReadCompanyVoipCalls', 'ReadGroupVoipCalls'],
  ],
  ['what a right implies', 'CreateUsers', [], ['VideoCalls']],
  ['nothing unknown', 'ReadAllVoipCalls \nSomething', [], []],
  ['nothing less than there is', 'ReadGroupVoipCalls', ['ReadAllVoipCalls'], ['ReadAllVoipCalls']],
])('adding rights by name takes %s', (_, text, held, expected) => {
  expect([...withNamedRights(new Set(held), text, roles)]).toEqual(expected);
});

it('several roles are summed up from the widest to the narrowest', () => {
  const held = [['ReadGroupVoipCalls'], ['ReadTenantVoipCalls', 'VideoCalls'], []].map(
    (rights) => new Set(rights),
  );
  expect(summaryOf(held, calls)).toEqual(['generic.tenant', 'generic.groups', 'generic.none']);
  expect(summaryOf(held, video)).toEqual(['role.some']);
});
