/*
 * Checks where calls end up by running a whole Server on fake timers. Each test has setUp change
 * the line of Jonas, lets Anna dial it, advances the clock and reads from the engine's legs who
 * rings. Every setUp builds a server of its own, so no test sees the lines or calls of another.
 */
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { DndUpdate } from '#api/messages/call-actions';
import { TimedDialplan } from '#api/messages/callbacks';
import { DialplanEntry, NumberList } from '#api/messages/numbers';
import { OutgoingRoute, type PersonRoute, Route, RouteDndUpdate, TimedRedirect } from '#api/messages/routes';
import { VoipSettingsDndUpdateRequest } from '#api/messages/telephony-settings-updates';
import { people } from '../company/people';
import { setPhoneState } from '../company/phone-states';
import { createAskers } from '../queries/testing';
import { Server } from '../server';

beforeEach(() => void vi.useFakeTimers());
afterEach(() => void vi.useRealTimers());

const byName = (name: string) => people.find(({ first }) => first === name)!;
const [anna, jonas, lena] = [byName('Anna'), byName('Jonas'), byName('Lena')];

function setUp(fields: Partial<Route>) {
  const server = new Server({ port: 0 });
  const { calls, company } = server;
  const lineOf = ({ id }: typeof anna) =>
    company.get('Route', calls.directory.partyOf(id).preferredDatabaseRouteId) as Route;
  // The fields go onto a copy, which then replaces the stored line, so the stored object is not
  // changed behind the store's back.
  company.put('Route', Object.assign(lineOf(jonas).deepCopy(), fields));
  // Only 'ringing' legs count, not those that dial or talk. A person with several ringing phones
  // is named once, in the order of `people`.
  const ringing = () =>
    people
      .filter(({ id }) => calls.legsOf(id).some(({ state }) => state === 'ringing'))
      .map(({ first }) => first);
  const call = () => {
    server.deskPhones.elsewhere(anna.id).dial(lineOf(jonas).internalNumber!);
    vi.advanceTimersByTime(1000);
    return ringing();
  };
  const [toAnna, toLena] = [anna, lena].map((person) => lineOf(person).internalNumber);
  return { server, call, ringing, toAnna, toLena };
}
/**
 * The table below is built while the file loads, before any hook or test runs, so it needs the
 * numbers now. They serve as destinations on other servers, which requires that each server gives
 * these people the same numbers.
 */
const { toAnna, toLena } = setUp({});
/**
 * The dialplanId is left out because only the day and time settings are wanted for a
 * TimedRedirect. The case that expects Lena needs these defaults to hold on any day.
 */
const { dialplanId: _, ...everyDay } = { ...TimedDialplan.of({}) };

// Each row gives a title, changes to the line of Jonas, the state of his phones and who must ring.
// A delay of 0 redirects before anything rings. In the time-limited row, months count from 0, so
// endDate is 1 February 2020 and long over. In the last row Anna is both caller and destination,
// so without redirectToSource the call stays with Jonas.
it.each<[string, Partial<Route>, Parameters<typeof setPhoneState>[2], string]>([
  ['rings at the line that has been dialled', {}, {}, 'Jonas'],
  ['goes elsewhere at once', { nextRouteMsecs: 0, nextDestination: toLena }, {}, 'Lena'],
  [
    'goes elsewhere at certain times',
    { timedRedirects: [TimedRedirect.of({ targetNumber: toLena, ...everyDay })] },
    {},
    'Lena',
  ],
  [
    'stays at all other times',
    {
      timedRedirects: [
        TimedRedirect.of({ targetNumber: toLena, ...everyDay, endDate: new Date(2020, 1, 1) }),
      ],
    },
    {},
    'Jonas',
  ],
  ['goes elsewhere when it would disturb', { dndDestination: toLena }, { dnd: true }, 'Lena'],
  [
    'goes elsewhere while somebody talks',
    { busyDestination: toLena },
    { talking: true, busyWhileTalking: true },
    'Lena',
  ],
  [
    'stays when only those from outside are redirected',
    { nextRouteMsecs: 0, nextDestination: toLena, redirectInternalCalls: false },
    {},
    'Jonas',
  ],
  [
    'of the one who takes all others still comes through',
    { nextRouteMsecs: 0, nextDestination: toAnna, redirectToSource: false },
    {},
    'Jonas',
  ],
])('a call %s', (_, line, phones, expected) => {
  const { server, call } = setUp(line);
  setPhoneState(server.company, jonas, phones, 0);
  expect(call()).toEqual([expected]);
});

it('a call rings as the line that was dialled says, whatever holds for the person', async () => {
  const { server, call, ringing } = setUp({});
  const ask = createAskers(server)('jonas');
  const { id: routeId } = server.company
    .all('Route')
    .find((line) => (line as PersonRoute).personId === jonas.id)!;
  // Callers await the answer, so that the setting is in place before the next call is dialled.
  const say = (newDnd: boolean) => {
    const dndUpdate = DndUpdate.of({ updateType: 'DndOnly', newDnd });
    const routeDndUpdates = [RouteDndUpdate.of({ routeId: Number(routeId), dndUpdate })];
    return ask('/voip/settings', VoipSettingsDndUpdateRequest.of({ routeDndUpdates }));
  };
  await say(true);
  expect(call()).toEqual([]);
  await say(false);
  call();
  expect(ringing()).toEqual(['Jonas']);
});

it('a number that a line turns away doesn’t ring there, and a rule of the dial plan says what is called', () => {
  const { server, call, ringing } = setUp({ blockListIds: [7] });
  server.company.put('NumberList', NumberList.of({ id: 7, plaintextNumbers: `${toAnna}` }));
  expect(call()).toEqual([]);
  const { dialplanId } = server.company.all('DialplanEntry')[0] as DialplanEntry;
  const route = server.company
    .all('Route')
    .find((one) => one instanceof OutgoingRoute)!
    .deepCopy() as Route;
  server.company.put('Route', Object.assign(route, { timedDialplans: [TimedDialplan.of({ dialplanId })] }));
  // In full form '0800*' stands for all numbers that begin with +49800, which '0800 1' does. The
  // pattern then matches the whole number, so Lena's number replaces all of it.
  const rule = { dialplanId, plaintextDestinations: '0800*', matches: '^.*$', replace: toLena };
  server.company.put('DialplanEntry', DialplanEntry.of(rule));
  server.deskPhones.elsewhere(anna.id).dial('0800 1');
  vi.advanceTimersByTime(1000);
  expect(ringing()).toEqual(['Lena']);
});

it('a call that nobody answers goes on, and the history tells its way', () => {
  const { server, call, ringing } = setUp({ nextRouteMsecs: 20_000, nextDestination: toLena });
  expect(call()).toEqual(['Jonas']);
  // With the 1000 ms that passed in call(), this makes 21,000 ms since dialling, just beyond the
  // 20,000 ms after which the line passes the call on.
  vi.advanceTimersByTime(20_000);
  expect(ringing()).toEqual(['Lena']);
  vi.advanceTimersByTime(60_000);
  // Sorted by falling startTime, the newest entry comes first; its target participants must list
  // both stops in the order in which they rang.
  const latest = server.history.all().toSorted((a, b) => b.startTime - a.startTime)[0];
  expect(latest?.targetParticipants?.map(({ personIds }) => personIds)).toEqual([[jonas.id], [lena.id]]);
});
