import { expect, it } from 'vitest';
import { CallParticipant } from '#api/messages/active-calls';
import { ActivePersonIds } from './active-person-ids';

const me = 7;
const myGroups = new Set([3]);

it.each<[string, Partial<CallParticipant>, { active: boolean; mine: boolean }]>([
  ['the user speaks', { personIds: [me, 8], activePersonIds: [me] }, { active: true, mine: true }],
  ['a colleague has answered', { personIds: [me, 8], activePersonIds: [8] }, { active: false, mine: true }],
  ["a device of the user's group speaks", { activeDeviceGroupIds: [1, 3] }, { active: true, mine: false }],
  ["a device of the user's group rings", { deviceGroupIds: [3] }, { active: false, mine: true }],
  ['a conference', { conferenceDevice: true, activePersonIds: [me] }, { active: false, mine: false }],
  ['a stranger', {}, { active: false, mine: false }],
])('%s', (_, fields, expected) => {
  const participant = CallParticipant.of(fields);
  expect({
    active: ActivePersonIds.isMineActive(participant, me, myGroups),
    mine: ActivePersonIds.isMine(participant, me, myGroups),
  }).toEqual(expected);
  expect(ActivePersonIds.hasActiveDeviceGroupId(participant, new Set())).toBe(false);
});
