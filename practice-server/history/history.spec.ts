/*
 * Tests the history from outside: users of a new server ask for lists, subscribe to them and act
 * on calls, and the answers are compared with the sample data or with earlier answers. The tests
 * cover the filters, the paging, who may see what, and the news that subscribers get. Time is
 * faked, so phones ring and the samples age only as far as a test lets them. Some tests also place
 * calls through the commands, which reach the history when they end.
 */
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import {
  CallHistoryActionCallbackRequest,
  CallHistoryActionVoiceBox,
  CallHistoryActionVoipCall,
  CallHistoryListRequest,
  type CallHistoryListResponse,
} from '#api/messages/call-history';
import type { PersonRoute } from '#api/messages/routes';
import {
  VoipMissedAndUnreadInfoRequest,
  type VoipMissedAndUnreadInfoResponse,
} from '#api/messages/telephony-settings';
import { createCallCommands } from '../calls/commands';
import { createAskers } from '../queries/testing';
import { Server } from '../server';

// Has to come before a server is made, so that server and tests start from the same moment.
beforeEach(() => void vi.useFakeTimers({ now: new Date(2026, 10, 12, 14) }));
afterEach(() => void vi.useRealTimers());

/**
 * Each test makes its own, so calls added or removed in one don't show up in another.
 */
const server = () => new Server({ port: 0 });

// Each row has a name, the wishes, the expected calls in their order and perhaps a user other than
// the default. A caller without a display name appears as „undefined“, which is how the template
// prints a missing name.
it.each<[string, Partial<CallHistoryListRequest>, string[], user?: string]>([
  ['missed by me', { directionType: 'ToMe', voipCallStatusType: 'Missed' }, ['Jonas Keller → Lena Hartmann']],
  ['with a voice message', { filterVoiceBoxes: true, oneOfPersonIds: [101] }, ['Jonas Keller → Anna Berg']],
  ['with notes on it', { searchQuery: 'leitstelle keller' }, ['Jonas Keller → Lena Hartmann']],
  ['with a number in their notes', { searchQuery: '40' }, ['Jonas Keller → Lena Hartmann']],
  ['that Miriam took', { agentId: 106, searchQuery: 'Lager' }, ['Anna Weidenfeller → Störungsannahme']],
  ['to be called back', { callbackRequestStatus: 'Open' }, ['undefined → Störungsannahme']],
  [
    'with a number that is written otherwise',
    { searchQuery: '030 90 18 20 77' },
    ['undefined → Störungsannahme', 'undefined → Anna Berg'],
  ],
  ['that refer to something, of which there are none', { callJournalReference: 'Nordlicht' }, []],
  ['recorded', { withCallRecording: true }, ['Großmann & Söhne → Anna Berg']],
  [
    'with a colleague, and not those of customers that rang at both',
    { callsWithPersonId: [107], startTimeStart: undefined },
    ['Miriam Yılmaz → Emil Lindqvist', 'Miriam Yılmaz → Emil Lindqvist'],
    'miriam',
  ],
])('finds the calls %s', async (_, filter, expected, user = 'lena') => {
  const ask = createAskers(server())(user);
  const today = { startTimeStart: new Date(2026, 10, 11) };
  // The row comes last and wins: `startTimeStart: undefined` in it lifts the limit of time for
  // that row.
  const request = CallHistoryListRequest.of({ ...today, ...filter });
  const [answer] = await ask<CallHistoryListResponse>('/call/history', request);
  // Only the first target is written down, so a call that was passed on appears with the line
  // called first.
  const described = answer!.full!.map(
    ({ sourceParticipant, targetParticipants }) =>
      `${sourceParticipant?.displayName} → ${targetParticipants?.[0]?.displayName}`,
  );
  expect(described).toEqual(expected);
});

it('shows the past page by page, and to everybody only what concerns them', async () => {
  const askAs = createAskers(server());
  const seen = new Set<number>();
  // Any first `endTime` is below infinity; from then on no call may have ended later than the one
  // before it, across pages as well.
  let last = Number.POSITIVE_INFINITY;
  // Goes on in steps of 40, the size of a page, until the answer says that there is no more: 0,
  // 40, 80 and so on.
  for (let firstResult = 0, haveMore: boolean | undefined = true; haveMore; firstResult += 40) {
    const page = CallHistoryListRequest.of({ directionType: 'Mine', firstResult, maxResults: 40 });
    const [answer] = await askAs('ruth')<CallHistoryListResponse>('/call/history', page);
    for (const call of answer!.full!) {
      expect(call.endTime).toBeLessThanOrEqual(last);
      last = call.endTime;
      seen.add(call.id);
    }
    haveMore = answer!.haveMore;
  }
  // Asks without a direction and for far more than a page, so one answer shows all that this user
  // may see.
  const everything = CallHistoryListRequest.of({ maxResults: 5000 });
  const [all] = await askAs('ruth')<CallHistoryListResponse>('/call/history', everything);
  // More than 60 calls don't fit on one page of 40, so the loop must have turned at least one.
  expect(seen.size).toBeGreaterThan(60);
  // Nobody else works in her department.
  expect(new Set(all!.full!.map(({ id }) => id))).toEqual(seen);
});

it('shows a callback to whom it was given, also outside the team', async () => {
  const askAs = createAskers(server());
  const open = CallHistoryListRequest.of({ callbackRequestStatus: 'Open' });
  const [all] = await askAs('lena')<CallHistoryListResponse>('/call/history', open);
  const [call] = all!.full!;
  // Person 110 is the user who asks below. They see the call because it was given to them, not
  // because it rang at their phone.
  const given = { callbackRequestId: call!.callbackRequest!.id, assignToPersonId: 110 };
  await askAs('lena')(
    '/call/history/action',
    CallHistoryActionCallbackRequest.of({ ...given, action: 'Assign' }),
  );
  // The same callback must be found in two ways: as a direction, where `createFilter` adds
  // callbacks given to the viewer, and as a callback status.
  for (const filter of [{ directionType: 'Mine' }, { callbackRequestStatus: 'Mine' }] as const) {
    const request = CallHistoryListRequest.of(filter);
    const [answer] = await askAs('paul')<CallHistoryListResponse>('/call/history', request);
    expect(answer!.full!.map(({ id }) => id)).toContain(call!.id);
  }
});

it('adds every call when it has ended, and tells what is new', async () => {
  const company = server();
  const askAs = createAskers(company);
  const commands = createCallCommands(company);
  const mine = CallHistoryListRequest.of({ directionType: 'Mine', maxResults: 1 });
  // The last argument subscribes: the array gets further answers as they come, so `at(-1)` is
  // always the latest one.
  const history = await askAs('anna')<CallHistoryListResponse>('/call/history', mine, true);
  const news = await askAs('anna')<VoipMissedAndUnreadInfoResponse>(
    '/voip/missedAndUnread',
    new VoipMissedAndUnreadInfoRequest(),
    true,
  );
  // Kept because the samples already contain missed calls; only the difference counts.
  const before = news[0]!;

  // The caller gives up after a second, before anybody answers, so the call ends as missed.
  commands.call({ from: 'jonas', to: 'anna' });
  vi.advanceTimersByTime(1000);
  commands.endCalls({ user: 'jonas', reason: 'Canceled' });
  const call = history.at(-1)!.updated![0]!;
  // The first answer and one update: nothing was sent while the phone was still ringing.
  expect(history).toHaveLength(2);
  expect([call.missed, call.sourceParticipant?.displayName]).toEqual([true, 'Jonas Keller']);
  expect(news.at(-1)).toMatchObject({ calls: before.calls + 1, voiceBoxMessages: 1 });

  await askAs('david')('/call/history/action', CallHistoryActionVoipCall.of({ voipCallId: call.id }));
  // Somebody else has removed the call, and the subscriber learns of it by its id.
  expect(history.at(-1)!.removedCallIds).toEqual([call.id]);

  // Looks for a message in the box of person 101, who is the subscriber here.
  const withMessage = company.history
    .all()
    .find(
      ({ voiceBoxMessage, targetParticipants }) =>
        voiceBoxMessage && targetParticipants?.[0]?.personIds?.includes(101),
    )!;
  const voiceBoxMessageId = withMessage.voiceBoxMessage!.id;
  const heard = CallHistoryActionVoiceBox.of({ voiceBoxMessageId, action: 'MarkRead' });
  // Another user gets the same answer as for a message that doesn't exist, and the message stays
  // unread until its owner marks it.
  expect(await askAs('tobias')('/call/history/action', heard)).toMatchObject([{ errorType: 'NotFound' }]);
  expect(await askAs('anna')('/call/history/action', heard)).toMatchObject([{ success: true }]);
  expect(news.at(-1)).toMatchObject({ voiceBoxMessages: 0 });
});

it('counts the missed calls that the list of them has: one that was redirected in vain, and none that was declined', async () => {
  const company = server();
  const askAs = createAskers(company);
  const { call, useDeskPhone } = createCallCommands(company);
  const lineOf = (personId: number) =>
    company.company.all('Route').find((line) => (line as PersonRoute).personId === personId) as PersonRoute;
  // The called user's line passes calls on to the other one without delay. The line is copied
  // before it is changed, and `put` makes the change known.
  const [annas, pauls] = [lineOf(101), lineOf(110)];
  const redirected = { nextRouteMsecs: 0, nextDestination: annas.internalNumber };
  company.company.put('Route', Object.assign(pauls.deepCopy(), redirected));
  // Gives two numbers, the length of the filtered list and the count in the info, so that each
  // comparison below checks both at once.
  const missedBy = async (user: string) => {
    const missed = CallHistoryListRequest.of({
      directionType: 'ToMeActive',
      voipCallStatusType: 'Missed',
      startTimeStart: new Date(2026, 10, 11, 18),
    });
    const [list] = await askAs(user)<CallHistoryListResponse>('/call/history', missed);
    const [info] = await askAs(user)<VoipMissedAndUnreadInfoResponse>(
      '/voip/missedAndUnread',
      new VoipMissedAndUnreadInfoRequest(),
    );
    return [list!.full!.length, info!.calls];
  };
  // Taken before the call, as both users may have missed calls among the samples.
  const [anna, paul] = [await missedBy('anna'), await missedBy('paul')];
  call({ from: '+49 30 901820-77', to: 'paul' });
  await vi.advanceTimersByTimeAsync(1000);
  // Hanging up while it rings declines the call.
  useDeskPhone({ user: 'anna', action: 'hangUp' });
  // Whoever declined has missed nothing, so neither number changes. For the user whose line
  // redirected the call it was in vain, and both go up by one: [2, 2] would become [3, 3].
  expect(await missedBy('anna')).toEqual(anna);
  expect(await missedBy('paul')).toEqual(paul.map((count) => count + 1));
});
