/*
 * Plays calls between a customer and colleagues against a whole practice server and checks what
 * each of them reads afterwards. Every test makes its own server with setUp, whose helpers act as
 * a named user, through the same requests that clients send or through a desk phone. Time is
 * faked, so nothing happens between two steps unless a helper lets it pass. The results are
 * compared as chains of names joined by arrows, from the running calls and from the history.
 */
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { ActiveCallsListRequest, type ActiveCallsListResponse } from '#api/messages/active-calls';
import {
  CallActionConnectCallsRequest,
  CallActionForwardCallRequest,
  CallActionInitiateCallRequest,
  CallActionPickupCallRequest,
  CallJournalSaveRequest,
} from '#api/messages/call-actions';
import { CallHistoryListRequest, type CallHistoryListResponse } from '#api/messages/call-history';
import type { PersonPhoneStatusUpdate } from '#api/messages/phone-status';
import type { Route } from '#api/messages/routes';
import { people } from '../company/people';
import { createAskers } from '../queries/testing';
import { Server } from '../server';
import { createCallCommands } from './commands';

// Must come before setUp, which reads the time and makes the server.
beforeEach(() => void vi.useFakeTimers());
afterEach(() => void vi.useRealTimers());

const customer = '+49 69 4444-5';
/**
 * The asynchronous variant also lets promises settle between timers, which the server's answers
 * need.
 */
const pass = (msecs = 1000) => vi.advanceTimersByTimeAsync(msecs);

function setUp() {
  const server = new Server({ port: 0 });
  const askAs = createAskers(server);
  const { call, useDeskPhone } = createCallCommands(server);
  // The ids come in the order of the person's legs, on which tests with two calls rely. An unknown
  // first name throws here.
  const callsOf = (user: string) => {
    const { id } = people.find(({ first }) => first.toLowerCase() === user)!;
    return server.calls.legsOf(id).map((leg) => leg.call.id);
  };
  // The second that passes lets the effects of the action arrive before the next step looks at
  // them.
  const act = async (user: string, request: Parameters<ReturnType<typeof askAs>>[1]) => {
    await askAs(user)('/call/action', request);
    await pass();
  };
  const answer = async (user: string) => {
    useDeskPhone({ user, action: 'answer' });
    await pass();
  };
  const note = (user: string, opvxCallId: string | undefined, details: string) =>
    askAs(user)('/call/journal', CallJournalSaveRequest.of({ opvxCallId, details }));

  /** With whom, and through whom: only somebody with another line counts as such. */
  const sees = async (user: string) => {
    const mine = ActiveCallsListRequest.of({ mine: true });
    const [list] = await askAs(user)<ActiveCallsListResponse>('/call/list', mine);
    // A participant is preceded by whoever was called first. The customer has nobody before them,
    // and Emil, reached through Miriam, brings her along: customer → Miriam → Emil. Where both
    // have the same route, the name would only appear twice.
    return list!.full!.map(({ participants = [] }) =>
      participants
        .flatMap((party) => [
          party.initialCallee?.routeId === party.routeId ? undefined : party.initialCallee,
          party,
        ])
        .map((party) => party?.displayName ?? party?.externalNumber)
        .filter(Boolean)
        .join(' → '),
    );
  };
  // Keeps entries from before the test out of what finds returns.
  const began = Date.now();
  const finds = async (user: string) => {
    const mine = CallHistoryListRequest.of({ directionType: 'MineActive', startTimeStart: new Date(began) });
    const [list] = await askAs(user)<CallHistoryListResponse>('/call/history', mine);
    // Unlike in sees, the first callee is named whatever their route, and only for the targets.
    // Notes follow after a colon, so one string shows both the chain and whose journal the entry
    // carries.
    return list!.full!.map(({ sourceParticipant: source, targetParticipants = [], callJournal }) =>
      [source, ...targetParticipants.flatMap((party) => [party.initialCallee, party])]
        .map((party) => party?.displayName ?? party?.externalNumber)
        .filter(Boolean)
        .join(' → ')
        .concat(callJournal ? `: ${callJournal.details}` : ''),
    );
  };
  const talking = (user: string) => {
    const { id } = people.find(({ first }) => first.toLowerCase() === user)!;
    return (server.company.get('PersonPhoneStatus', id) as PersonPhoneStatusUpdate).talking;
  };
  return { talking, act, answer, call, callsOf, finds, note, sees, useDeskPhone, company: server.company };
}

/**
 * The first entry is compared by its position below, so the order matters.
 */
const ways = ['the customer’s call first', 'the colleague’s call first', 'without asking'] as const;

// Three ways times two beginnings make six cases; each pair fills the two places in the title.
it.each(ways.flatMap((way) => [[way, 'has called'] as const, [way, 'was called'] as const]))(
  'whoever takes a customer over reads who it is: %s, who %s',
  async (way, began) => {
    const { talking, act, answer, call, callsOf, finds, note, sees, useDeskPhone } = setUp();
    if (began === 'has called') {
      call({ from: customer, to: 'miriam' });
      await pass();
      await answer('miriam');
    } else {
      // Nobody answers for the customer in this branch, so more time passes than after other
      // steps.
      await act('miriam', CallActionInitiateCallRequest.of({ targetNumber: customer }));
      await pass(5000);
    }
    // Taken while Miriam has a single call, so it is surely the customer's.
    const [first] = callsOf('miriam');
    await note('miriam', first, 'Wants an offer');
    if (way === 'without asking') {
      await act('miriam', CallActionForwardCallRequest.of({ callId: first, targetNumber: '153' }));
      // Emil has to read the whole chain while it still rings, not just after he has answered.
      expect(await sees('emil')).toEqual([`${customer} → Miriam Yılmaz → Emil Lindqvist`]);
      await answer('emil');
    } else {
      await act('miriam', CallActionInitiateCallRequest.of({ targetNumber: '153' }));
      await answer('emil');
      const ids = callsOf('miriam');
      // The customer's call began first and so comes first in ids. Reversing a copy swaps the two
      // arguments, and the outcome must not depend on which is named first.
      const [callId1, callId2] = way === ways[0] ? ids : ids.toReversed();
      await act('miriam', CallActionConnectCallsRequest.of({ callId1, callId2 }));
    }
    expect(await sees('emil')).toEqual([`${customer} → Miriam Yılmaz → Emil Lindqvist`]);
    expect(talking('miriam')).toBe(false);
    // Who has passed somebody on finds them at once.
    expect(await sees('miriam')).toEqual([]);
    // Miriam's own entry tells her part only: it has the direction in which the call began and
    // doesn't mention Emil.
    const own = began === 'has called' ? `${customer} → Miriam Yılmaz` : `Miriam Yılmaz → ${customer}`;
    expect(await finds('miriam')).toContain(`${own}: Wants an offer`);

    // Both write about what was one call to the customer. The checks below make sure that each
    // finds their own words, and that Emil's don't replace Miriam's.
    await note('emil', callsOf('emil')[0], 'Is to get one');
    useDeskPhone({ user: 'emil', action: 'hangUp' });
    await pass();
    expect((await finds('emil'))[0]).toBe(`${customer} → Miriam Yılmaz → Emil Lindqvist: Is to get one`);
    expect(await finds('miriam')).toContain(`${own}: Wants an offer`);
  },
);

it('whoever gets a caller back from the colleague who had fetched them reads who it was', async () => {
  const { act, answer, call, callsOf, sees } = setUp();
  call({ from: customer, to: 'emil' });
  await pass();
  await act('miriam', CallActionPickupCallRequest.of({ callId: callsOf('emil')[0] }));
  await answer('miriam');
  // The number leads back to Emil, who was called in the beginning. He must still appear at the
  // end of the chain, behind Miriam, and not as the one first called.
  await act('miriam', CallActionForwardCallRequest.of({ callId: callsOf('miriam')[0], targetNumber: '153' }));
  expect(await sees('emil')).toEqual([`${customer} → Miriam Yılmaz → Emil Lindqvist`]);
});

it('colleagues never read that whoever passes a customer on talks to the one who gets them', async () => {
  const { act, answer, call, callsOf, company } = setUp();
  call({ from: customer, to: 'miriam' });
  await pass();
  await answer('miriam');
  const { id: miriam } = people.find(({ first }) => first === 'Miriam')!;
  const read = new Set<string | undefined>();
  // Listens only from here on, after Miriam has answered, so the status of her talk with the
  // customer isn't among what is read. Every change in between counts, even one that is gone
  // before the test ends.
  company.onChange.on(({ kind, id }) => {
    if (kind !== 'PersonPhoneStatus' || id !== miriam) return;
    const { callParticipant } = company.get(kind, id) as PersonPhoneStatusUpdate;
    read.add(callParticipant?.displayName ?? callParticipant?.externalNumber);
  });
  await act('miriam', CallActionForwardCallRequest.of({ callId: callsOf('miriam')[0], targetNumber: '153' }));
  await answer('emil');
  // Exactly one undefined: her status did change, and no change named anybody.
  expect([...read]).toEqual([undefined]);
});

it('whoever hides the number is hidden from those with whom they are connected', async () => {
  const { act, answer, call, callsOf, company, finds, sees, useDeskPhone } = setUp();
  // The route is Ruth's, who must stay hidden from David although the two end up talking.
  const ruths = (company.all('Route') as Route[]).find(({ internalNumber }) => internalNumber === '131')!;
  company.put('Route', Object.assign(ruths, { privateIdentity: 'true' }));
  // David calls first, so his call is the first of Lena's ids.
  for (const from of ['david', 'ruth']) {
    call({ from, to: 'lena' });
    await pass();
    await answer('lena');
  }
  const [callId1, callId2] = callsOf('lena');
  await act('lena', CallActionConnectCallsRequest.of({ callId1, callId2 }));
  expect(await sees('david')).toEqual(['David Okafor → Lena Hartmann']);
  useDeskPhone({ user: 'david', action: 'hangUp' });
  await pass();
  // Neither of his two entries may name Ruth, while she, who sees David's number, finds the full
  // chain.
  expect(await finds('david')).toEqual(['David Okafor → Lena Hartmann', 'David Okafor → Lena Hartmann']);
  expect(await finds('ruth')).toContain('David Okafor → Lena Hartmann → Ruth Abendroth');
});
