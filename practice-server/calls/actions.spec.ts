import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest';
import type { ActiveCall, ActiveCallsListResponse } from '#api/messages/active-calls';
import { ActiveCallsListRequest } from '#api/messages/active-calls';
import {
  CallActionConferenceCallRequest,
  CallActionConnectCallsRequest,
  CallActionForwardCallRequest,
  CallActionHangupRequest,
  CallActionInitiateCallRequest,
  CallActionMuteRequest,
  CallActionPickupCallRequest,
  CallForwardSettings,
  DialoutSettings,
  EndPointId,
} from '#api/messages/call-actions';
import type { Content } from '#api/messages/envelope';
import type { PersonPhoneStatusUpdate } from '#api/messages/phone-status';
import { phoneId } from '../company/ids';
import { people } from '../company/people';
import { setPhoneState } from '../company/phone-states';
import { createAskers } from '../queries/testing';
import { Server } from '../server';
import { createCallCommands } from './commands';

beforeEach(() => void vi.useFakeTimers());
afterEach(() => void vi.useRealTimers());

/** People who phone with their desk phones, and see their calls in a client. */
function setUp() {
  const server = new Server({ port: 0 });
  const askAs = createAskers(server);
  const commands = createCallCommands(server);

  const logIn = (name: string) => {
    const ask = askAs(name);
    const device = phoneId(people.find(({ first }) => first.toLowerCase() === name)!);
    const dialoutSettings = DialoutSettings.of({ dialoutDeviceId: device });
    const act = async (request: Content) => {
      const [answer] = await ask('/call/action', request);
      await vi.advanceTimersByTimeAsync(600);
      return answer;
    };
    /** The user's calls as the client has them after every change. */
    const follow = async () => {
      const calls = new Map<string | undefined, ActiveCall>();
      const heard = await ask('/call/list', ActiveCallsListRequest.of({ mine: true }), true);
      return () => {
        for (const { full, updated, removedCallIds } of heard.splice(0) as ActiveCallsListResponse[]) {
          for (const call of [...(full ?? []), ...(updated ?? [])]) calls.set(call.callId, call);
          for (const id of removedCallIds ?? []) calls.delete(id);
        }
        return [...calls.values()].map(({ status, participants = [], personalCallDirection }) =>
          [
            status,
            personalCallDirection,
            ...participants.map(({ displayName }) => displayName),
            ...(participants[0]?.conferenceId ? ['in conference'] : []),
          ].join(' '),
        );
      };
    };
    return { act, follow, dialoutSettings };
  };
  const endPointsOf = (name: string) => {
    const { id } = people.find(({ first }) => first.toLowerCase() === name)!;
    return server.calls
      .legsOf(id)
      .map(({ endPointId, call }) => EndPointId.of({ endPointId, callId: call.id }));
  };
  const callOf = (name: string) => endPointsOf(name)[0]?.callId;
  return { server, logIn, commands, callOf, endPointsOf };
}

describe('a call from one desk to another', () => {
  it('is seen by both, from the first ring to the end', async () => {
    const { logIn, commands, callOf } = setUp();
    const [anna, ruth] = [logIn('anna'), logIn('ruth')];
    const [annas, ruths] = [await anna.follow(), await ruth.follow()];
    // Without a choice, it is the phone on the desk.
    const dialoutSettings = new DialoutSettings();
    await anna.act(CallActionInitiateCallRequest.of({ targetNumber: '131', dialoutSettings }));
    expect([annas(), ruths()]).toEqual([
      ['Connecting Source Anna Berg Ruth Abendroth'],
      ['Connecting Target Anna Berg Ruth Abendroth'],
    ]);

    commands.useDeskPhone({ user: 'ruth', action: 'answer' });
    await vi.advanceTimersByTimeAsync(1);
    expect(annas()).toEqual(['Open Source Anna Berg Ruth Abendroth']);

    await ruth.act(CallActionHangupRequest.of({ callId: callOf('ruth') }));
    expect(annas()).toEqual(['Closed Source Anna Berg Ruth Abendroth']);
    await vi.advanceTimersByTimeAsync(1000);
    expect([annas(), ruths()]).toEqual([[], []]);
  });

  it('can go on elsewhere before and after somebody answers', async () => {
    const { logIn, commands, callOf } = setUp();
    const [ruth, anna] = [logIn('ruth'), logIn('anna')];
    const [ruths, annas] = [await ruth.follow(), await anna.follow()];
    commands.call({ from: '+49 231 55010-12', to: 'ruth' });
    await vi.advanceTimersByTimeAsync(600);
    const forward = (callId: string | undefined, targetNumber: string) =>
      CallActionForwardCallRequest.of({ callId, targetNumber });
    await ruth.act(forward(callOf('ruth'), '143'));
    expect([ruths(), annas()]).toEqual([[], ['Connecting Target Anna Weidenfeller Anna Berg']]);

    commands.useDeskPhone({ user: 'anna', action: 'answer' });
    await anna.act(forward(callOf('anna'), '131'));
    expect(annas()).toHaveLength(2);
    commands.useDeskPhone({ user: 'ruth', action: 'answer' });
    await vi.advanceTimersByTimeAsync(1600);
    expect([ruths(), annas()]).toEqual([['Open Target Anna Weidenfeller Ruth Abendroth'], []]);
  });

  it('reaches those who don’t want to be disturbed where whoever forwards it may do so', async () => {
    const { server, logIn, commands, callOf } = setUp();
    const ruth = logIn('ruth');
    const anna = people.find(({ first }) => first === 'Anna')!;
    setPhoneState(server.company, anna, { dnd: true }, 0);
    commands.call({ from: '+49 231 55010-12', to: 'ruth' });
    await vi.advanceTimersByTimeAsync(600);
    commands.useDeskPhone({ user: 'ruth', action: 'answer' });
    for (const ignoreDnd of [false, true]) {
      const callForwardSettings = CallForwardSettings.of({ ignoreDnd });
      const forward = { callId: callOf('ruth'), targetNumber: '143', callForwardSettings };
      await ruth.act(CallActionForwardCallRequest.of(forward));
      expect(!!callOf('anna')).toBe(ignoreDnd);
    }
  });

  it('goes into voice mail while people talk', async () => {
    const { logIn, commands, callOf } = setUp();
    const ruth = logIn('ruth');
    const ruths = await ruth.follow();
    commands.call({ from: '+49 231 55010-12', to: 'ruth' });
    await vi.advanceTimersByTimeAsync(600);
    commands.useDeskPhone({ user: 'ruth', action: 'answer' });
    await ruth.act(CallActionForwardCallRequest.of({ callId: callOf('ruth'), targetAnsweringMachine: true }));
    await vi.advanceTimersByTimeAsync(6000);
    expect(ruths()).toEqual([]);
  });

  it('rings nowhere else once whoever forwards it has hung up', async () => {
    const { logIn, commands, callOf } = setUp();
    const ruth = logIn('ruth');
    commands.call({ from: '+49 231 55010-12', to: 'ruth' });
    vi.advanceTimersByTime(600);
    commands.useDeskPhone({ user: 'ruth', action: 'answer' });
    await ruth.act(CallActionForwardCallRequest.of({ callId: callOf('ruth'), targetNumber: '143' }));
    expect(callOf('anna')).toBeDefined();
    commands.useDeskPhone({ user: 'ruth', action: 'hangUp' });
    vi.advanceTimersByTime(1);
    expect(callOf('anna')).toBeUndefined();
  });

  it('can be picked up by a colleague', async () => {
    const { logIn, commands, callOf } = setUp();
    const anna = logIn('anna');
    const annas = await anna.follow();
    commands.call({ from: 'jonas', to: 'ruth' });
    await vi.advanceTimersByTimeAsync(600);
    const { dialoutSettings } = anna;
    await anna.act(CallActionPickupCallRequest.of({ callId: callOf('ruth'), dialoutSettings }));
    expect(annas()).toEqual(['Open Target Jonas Keller Anna Berg']);
    commands.useDeskPhone({ user: 'jonas', action: 'hangUp' });
    await vi.advanceTimersByTimeAsync(600);
    expect(annas()).toEqual(['Closed Target Jonas Keller Anna Berg']);
  });
});

describe('a conference', () => {
  /** Of Anna with the others, each of whom she has called. */
  const begin = async (...others: readonly (readonly [user: string, number: string])[]) => {
    const { server, logIn, commands, callOf, endPointsOf } = setUp();
    const anna = logIn('anna');
    for (const [user, targetNumber] of others) {
      await anna.act(
        CallActionInitiateCallRequest.of({ targetNumber, dialoutSettings: new DialoutSettings() }),
      );
      commands.useDeskPhone({ user, action: 'answer' });
      vi.advanceTimersByTime(1);
    }
    const confer = (fields: Partial<CallActionConferenceCallRequest>) =>
      anna.act(CallActionConferenceCallRequest.of({ endPoints: endPointsOf('anna'), ...fields }));
    await confer({ action: 'Join', personalConferenceId: 'adhoc' });
    const hangUp = async (user: string) => {
      commands.useDeskPhone({ user, action: 'hangUp' });
      vi.advanceTimersByTime(1);
    };
    /** As colleagues see it. */
    const withWhom = (user: string) => {
      const { id } = people.find(({ first }) => first.toLowerCase() === user)!;
      const { callParticipant } = server.company.get('PersonPhoneStatus', id) as PersonPhoneStatusUpdate;
      return callParticipant?.displayName;
    };
    return { anna, confer, hangUp, logIn, withWhom, id: `adhoc-${callOf('anna')}` };
  };
  const [ruth, jonas, nele] = [
    ['ruth', '131'],
    ['jonas', '141'],
    ['nele', '100'],
  ] as const;

  it('lets everybody out without ending a call', async () => {
    const { anna, confer, id } = await begin(ruth, jonas);
    const annas = await anna.follow();
    const calls = ['Open Source Anna Berg Ruth Abendroth', 'Open Source Anna Berg Jonas Keller'];
    expect(annas()).toEqual(calls.map((call) => `${call} in conference`));
    await confer({ action: 'Leave', existingConferenceId: id });
    expect(annas()).toEqual(calls);
  });

  it('goes on without whoever has begun it, and is an ordinary call between the last two', async () => {
    const { logIn, hangUp, withWhom } = await begin(ruth, jonas, nele);
    const ruths = await logIn('ruth').follow();
    await hangUp('anna');
    expect(ruths()).toHaveLength(3);
    expect(withWhom('ruth')).toBeUndefined();
    await hangUp('jonas');
    expect(ruths()).toEqual(['Open Source Ruth Abendroth Nele Petersen']);
    expect(withWhom('ruth')).toBe('Nele Petersen');
    await hangUp('nele');
    expect(ruths()).toEqual(['Closed Source Ruth Abendroth Nele Petersen']);
  });

  it('has one phone of each person', async () => {
    const { server, logIn, commands, endPointsOf } = setUp();
    const anna = logIn('anna');
    const jonases = await logIn('jonas').follow();
    await anna.act(CallActionInitiateCallRequest.of({ targetNumber: '131' }));
    commands.useDeskPhone({ user: 'ruth', action: 'answer' });
    server.deskPhones.elsewhere(people.find(({ first }) => first === 'Anna')!.id).dial('141');
    await vi.advanceTimersByTimeAsync(600);
    commands.useDeskPhone({ user: 'jonas', action: 'answer' });
    await vi.advanceTimersByTimeAsync(1);
    const [desk, mobile] = endPointsOf('anna');
    await anna.act(
      CallActionConferenceCallRequest.of({
        action: 'Join',
        endPoints: [desk!, ...endPointsOf('jonas')],
        terminateEndPoints: [mobile!],
      }),
    );
    expect(endPointsOf('anna')).toEqual([desk]);
    expect(jonases()).toHaveLength(2);
  });
});

it.each([
  ['a call that is over', CallActionHangupRequest.of({ callId: '1_0' }), 'There is no such call'],
  ['two such calls', CallActionConnectCallsRequest.of({ callId1: '1_0' }), 'There is no such call'],
  ['the sound of such a call', CallActionMuteRequest.of({ callId: '1_0' }), 'There is no such call'],
  [
    'the phone of a colleague',
    CallActionInitiateCallRequest.of({
      targetNumber: '131',
      dialoutSettings: DialoutSettings.of({ dialoutDeviceId: phoneId({ id: 102 }) }),
    }),
    'This is not one of your phones',
  ],
])('nothing can be done with %s', async (_, request, errorMessage) => {
  expect(await setUp().logIn('anna').act(request)).toMatchObject({ errorMessage });
});
