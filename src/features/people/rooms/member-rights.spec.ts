import { expect, it } from 'vitest';
import { actionsOn } from './member-rights';

const owner = { affiliation: 'Owner', role: 'Moderator' } as const;
const admin = { affiliation: 'Admin', role: 'Moderator' } as const;
const moderator = { affiliation: 'Member', role: 'Moderator' } as const;
const member = { affiliation: 'Member', role: 'Participant' } as const;

it.each([
  ['an owner with an administrator', owner, admin, 'Participant Visitor remove ban'],
  ['an owner with a member', owner, member, 'Admin Moderator Visitor remove ban'],
  ['an administrator with another one', admin, admin, 'remove ban'],
  ['an administrator with a moderator', admin, moderator, 'Participant Visitor remove ban'],
  ['a moderator with a member', moderator, member, 'Visitor remove'],
  ['a moderator with an administrator', moderator, admin, ''],
  ['a member with another one', member, member, ''],
])('%s may do what works', (_, me, other, actions) => {
  expect(actionsOn(other, me).join(' ')).toBe(actions);
});
