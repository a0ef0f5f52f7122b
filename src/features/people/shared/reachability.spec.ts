import { expect, it } from 'vitest';
import { PersonPhoneStatusUpdate } from '#api/messages/phone-status';
import { Route, RouteSettings } from '#api/messages/routes';
import { VoipSettingsInfoResponse } from '#api/messages/telephony-settings';
import { PersonPresence } from '../contract/presence';
import { reachabilityOf } from './reachability';

it.each([
  ['Rings', {}],
  ['Silent', { dnd: true }],
  // Wherever calls go, it does not matter what the phone would do.
  ['Redirected', { dnd: true, redirected: true, redirectedToNumber: '120' }],
  ['VoiceMail', { online: false, redirected: true }],
  ['NoPhone', { online: false }],
  ['Rings', { talking: true }],
  ['Busy', { talking: true, busyWhileTalking: true }],
  // Until the time after a call is over.
  ['Silent', { busyUntil: 1 }],
] as const)('a call for the user: %s with %o', (expected, phone) => {
  const status = PersonPhoneStatusUpdate.of({ online: true, ...phone });
  const me = new PersonPresence('anna@orvane.example', 102, undefined, undefined, 0, status);
  expect(reachabilityOf(me, { connected: true, hasPhones: true })).toMatchObject({ state: expected });
  expect(reachabilityOf(me, { connected: false, hasPhones: true })).toEqual({ state: 'NoConnection' });
});

const talking = { talking: true, busyWhileTalking: true };
const redirected = { redirected: true, redirectedToNumber: '100' };
const atOnce = { nextRouteMsecs: 0, nextDestination: '100' };

it.each<[Partial<PersonPhoneStatusUpdate>, Partial<Route>[], object]>([
  [talking, [{ busyDestination: '100' }], { state: 'Redirected', to: '100' }],
  [talking, [{ busyAnsweringMachine: true, answeringMachineId: 7 }], { state: 'VoiceMail' }],
  [talking, [{ busyDestination: '100' }, {}], { state: 'Partly' }],
  [redirected, [atOnce], { state: 'Redirected', to: '100' }],
  [redirected, [{ ...atOnce, redirectInternalCalls: false }], { state: 'Partly' }],
])('with %o, lines that are set to %o decide', (phone, lines, expected) => {
  const status = PersonPhoneStatusUpdate.of({ online: true, ...phone });
  const me = new PersonPresence('anna@orvane.example', 102, undefined, undefined, 0, status);
  const routeSettings = lines.map((line) => RouteSettings.of({ route: Route.of(line) }));
  const telephony = VoipSettingsInfoResponse.of({ routeSettings });
  expect(reachabilityOf(me, { connected: true, hasPhones: true, telephony })).toEqual(expected);
});
