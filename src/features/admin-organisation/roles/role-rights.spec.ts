import { expect, it } from 'vitest';
import type { ApiClientService } from '#api/contract/api-client';
import { DaoUpdateRequest, DaoUpdateResponse } from '#api/messages/data-access';
import type { Query } from '#api/messages/envelope';
import { RightsGroup, RoleDetails, UserRightIncludes } from '#api/messages/roles';
import {
  summaryOf,
  withChoices,
  withNamedChoices,
  withNamedRights,
  withoutRight,
  withSelection,
} from './role-rights';
import { RoleWriter } from './role-writer';

const calls = RightsGroup.of({
  name: 'calls',
  allRight: 'ReadAllVoipCalls',
  tenantRight: 'ReadTenantVoipCalls',
  companyRight: 'ReadCompanyVoipCalls',
  groupRight: 'ReadGroupVoipCalls',
});
const video = RightsGroup.of({ name: 'video', right: 'VideoCalls' });
const chat = RightsGroup.of({ name: 'chat', allRight: 'CreateChatRooms', ownRight: 'XmppSend' });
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
});

it('several roles get the same scope, or at least that one, and keep what they have besides', async () => {
  const sent: DaoUpdateRequest[] = [];
  const api = {
    simplePromiseSingleResponse: async (_: unknown, query: Query) => {
      sent.push(query.content as DaoUpdateRequest);
      return DaoUpdateResponse.of({ success: true });
    },
  };
  const choices = new Map([
    ['calls', 'ReadCompanyVoipCalls'],
    ['video', ''],
    ['chat', '+XmppSend'],
  ]);
  await new RoleWriter(api as unknown as ApiClientService).update(
    DaoUpdateRequest.of({
      ids: [1, 2],
      updateData: RoleDetails.of({ rightsGroups: [calls, video, chat], rightToApplyByGroup: choices }),
      updateFields: ['rightToApplyByGroup'],
    }),
  );
  const hints = sent.map(({ fieldHints }) => fieldHints?.get('role.rights')?.removeFromCollection);
  expect([hints, ...sent.map(({ updateData }) => (updateData as RoleDetails).role?.rights)]).toEqual([
    [true, false],
    ['ReadAllVoipCalls', 'ReadTenantVoipCalls', 'VideoCalls'],
    ['ReadCompanyVoipCalls', 'ReadGroupVoipCalls', 'XmppSend'],
  ]);
  const before = new Set(['CreateChatRooms', 'XmppSend']);
  expect(withChoices(before, [chat], choices)).toEqual(before);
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
  expect(withoutRight(text, roles)).toEqual(expected.length ? [] : text.split('\n'));
});

it('rights by name raise what is chosen for several roles', () => {
  const chosen = new Map([['calls', 'ReadTenantVoipCalls']]);
  expect([...withNamedChoices(chosen, 'ReadCompanyVoipCalls\nVideoCalls', roles)]).toEqual([
    ['calls', 'ReadTenantVoipCalls'],
    ['video', 'VideoCalls'],
  ]);
  expect([...withNamedChoices(new Map(), 'ReadCompanyVoipCalls', roles)]).toEqual([
    ['calls', '+ReadCompanyVoipCalls'],
  ]);
});

it('several roles are summed up from the widest to the narrowest', () => {
  const held = [['ReadGroupVoipCalls'], ['ReadTenantVoipCalls', 'VideoCalls'], []].map(
    (rights) => new Set(rights),
  );
  expect(summaryOf(held, calls)).toEqual(['generic.tenant', 'generic.groups', 'generic.none']);
  expect(summaryOf(held, video)).toEqual(['role.some']);
});
