import { describe, expect, it } from 'vitest';
import { CallParticipant } from '#api/messages/active-calls';
import { CallParty } from '#api/messages/call-signals';
import { PhonenumberHelper } from '#foundation/contract/phone-numbers';
import type { Call, ParticipantDisplay } from '../contract/call-model';
import { me, now } from '../testing';
import { noActions } from './action-info';
import { callComparison, createCall, markClosed } from './call';
import { ConferenceCallHelper, callParticipants } from './conference';
import { createParty, fromParticipant, fromParty, localResolve, partyComparison } from './party';

const call = (fields: Partial<Parameters<typeof createCall>[0]> = {}): Call =>
  createCall({
    callId: '17_0',
    status: 'Open',
    calls: [],
    callActionInfo: noActions,
    silenced: false,
    onThisDevice: false,
    serverTimeDelta: 0,
    startClientTime: now,
    openClientTime: now,
    closeTime: 0,
    ...fields,
  });

describe('a party', () => {
  it('names those who were called before, three at most and each line once', () => {
    const diverted = [1, 2, 2, 3, 4, 5].reduceRight<CallParticipant | undefined>(
      (initialCallee, routeId) => CallParticipant.of({ routeId, initialCallee }),
      undefined,
    )!;
    const depth = (party: ParticipantDisplay | undefined): number =>
      party ? 1 + depth(party.initialCallee) : 0;
    expect(depth(fromParticipant(diverted, me))).toBe(2);
    expect(depth(fromParticipant(diverted.initialCallee!.initialCallee!, me))).toBe(4);
  });

  it.each<[string, Partial<CallParticipant>, object]>([
    ['the user', { personIds: [11], activePersonIds: [11] }, { me: true, displayPersonId: 11 }],
    ['one of the group', { deviceGroupIds: [5] }, { me: true }],
    ['only where the call begins', { personIds: [11], status: 'FakeDialoutSource' }, { me: false }],
    [
      'whom the server names',
      { displayPersonId: 7, personIds: [8] },
      { displayPersonId: 7, showPerson: true },
    ],
    ['one of several', { personIds: [8, 9] }, { displayPersonId: undefined, companyId: 0 }],
    [
      'somebody unknown in the place of a colleague who has left',
      { personIds: [8], external: true, status: 'Open' },
      { displayPersonId: undefined },
    ],
  ])('can be %s', (_name, fields, expected) => {
    const viewer = { personId: 11, groupIds: new Set([5]) };
    expect(fromParticipant(CallParticipant.of(fields), viewer)).toMatchObject(expected);
  });

  it('from outside gets the name that the address book knows, as soon as it does', () => {
    const outside = createParty({ externalNumber: '0891234' });
    const owner = { displayName: 'Tina', entry: {}, addressbookName: 'Local' };
    let loaded = false;
    const find = (_number: string, onLoaded: () => void) => (loaded ? owner : void onLoaded());
    const load = () => {
      loaded = true;
    };
    expect(localResolve(outside, find, load)).toBe(outside);
    const named = localResolve(outside, find, load)!;
    expect(named).toMatchObject({ displayName: 'Tina', addressbookName: 'Local' });
    for (const party of [
      named,
      createParty({ ...outside, anonymous: true }),
      createParty({ ...outside, me: true }),
      createParty({ externalNumber: 'roomConference12' }),
    ])
      expect(localResolve(party, find, load)).toBe(party);
  });

  it('of this client has plain numbers', () => {
    const party = CallParty.of({ preferredNumber: 'sip:12@office', companyId: 3 });
    const own = { me: false, caller: true, callId: '1', status: 'Open' } as const;
    expect(fromParty(party, own)).toMatchObject({
      externalNumber: '12',
      deviceIds: [],
      showCompany: true,
    });
    expect(['sips:anna;user=phone', '+49 89 1', undefined].map(PhonenumberHelper.getAccount)).toEqual([
      'anna',
      '+49 89 1',
      undefined,
    ]);
  });
});

describe('two records', () => {
  it.each<[string, Partial<Call>, boolean, boolean]>([
    ['nothing', {}, true, true],
    ['a short moment', { serverTimeDelta: 499 }, false, true],
    ['a moment', { serverTimeDelta: 500 }, false, false],
    ['the reason of their end', { closeReason: 'Busy' }, false, true],
    ['who is current', { isActiveWebRtcCall: true }, true, true],
    ['what can be done', { callActionInfo: { ...noActions, canHold: true } }, false, false],
    ['a name', { caller: createParty({ displayName: 'Anna' }) }, false, false],
  ])('that differ in %s', (_name, fields, equal, similar) => {
    const [a, b] = [call({ caller: createParty({}) }), { ...call({ caller: createParty({}) }), ...fields }];
    expect([callComparison.equals(a, b), callComparison.similar(a, b)]).toEqual([equal, similar]);
  });

  it('of diverted parties are equal by instance only, which nobody sees', () => {
    const make = () => createParty({ initialCallee: createParty({ displayName: 'Bert' }) });
    const [a, b] = [make(), make()];
    expect([partyComparison.equals(a, b), partyComparison.similar(a, b)]).toEqual([false, true]);
  });
});

it('closes once, and keeps its time when another reason becomes known', () => {
  const open = call({
    serverTimeDelta: 100,
    callActionInfo: { ...noActions, canHold: true, canEditCallJournal: true },
  });
  const closed = markClosed(open, 'Busy', now);
  expect(closed).toMatchObject({
    state: 'Ended',
    closeTime: now - 100,
    endClientTime: now,
    callActionInfo: { canHold: false, canEditCallJournal: true },
  });
  expect(markClosed(closed, 'Busy', now + 9)).toBe(closed);
  expect(markClosed(closed, 'Failed', now + 9)).toMatchObject({
    closeReason: 'Failed',
    closeTime: now - 100,
  });
});

it('finds the members of conferences and their room', () => {
  const party = (fields: Partial<CallParticipant>) => fromParticipant(CallParticipant.of(fields), me);
  const room = party({ bridgeConferenceId: 'c1', conferenceDevice: true });
  const [anna, bert] = [party({ personIds: [11] }), party({ personIds: [12], status: 'Closed' })];
  const calls = [
    call({ callId: '1', caller: anna, callee: room }),
    call({ callId: '2', caller: bert, callee: room }),
    call({ callId: '1', caller: anna, callee: room }),
    call({ callId: '3' }),
  ];
  expect([...ConferenceCallHelper.filterConferenceCalls(calls)]).toEqual([['c1', calls.slice(0, 2)]]);
  expect(ConferenceCallHelper.getConferenceParticipants(calls)).toEqual([anna, bert]);
  expect(ConferenceCallHelper.findConferenceRoomParticipant(calls)).toBe(room);
});

it('lists everybody in several calls once, and strangers always', () => {
  const [anna, again] = [createParty({ routeId: 7 }), createParty({ routeId: 7 })];
  const [one, other] = [createParty({ externalNumber: '1' }), createParty({ externalNumber: '2' })];
  const calls = [call({ caller: anna, callee: one }), call({ caller: again, callee: other }), call()];
  expect(callParticipants(calls)).toEqual([anna, one, other]);
});
