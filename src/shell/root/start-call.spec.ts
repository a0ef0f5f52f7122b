import { expect, it, vi } from 'vitest';
import { Route, RouteNumberContext, RouteSettings } from '#api/messages/routes';
import { VoipSettingsInfoResponse } from '#api/messages/telephony-settings';
import { DataEventDispatcher } from '#foundation/contract/events';
import { inCanonicalForm, setActiveRouteFromNumber } from './start-call';

const line = (routeId: number, fields: Partial<Route>) =>
  RouteSettings.of({ routeId, route: Route.of(fields) });

const info = VoipSettingsInfoResponse.of({
  activeRouteId: 1,
  routeSettings: [
    line(1, { internalNumber: '17' }),
    line(2, { preferredIdentity: '+493012345', internalNumber: '18' }),
  ],
});

it.each<[string, string, boolean, readonly number[]]>([
  ['another line', '18', true, [2]],
  ['its number as others see it', ' 030 12345 ', true, [2]],
  ['the line that is used anyway', '17', true, []],
  ['an unknown number', '99', true, []],
  ['no number', ' ', true, []],
  ['another line without the right to change it', '18', false, []],
])('a call from %s', async (_, number, allowed, expected) => {
  // The call is placed also when the server refuses the line.
  const updateActiveRoute = vi.fn(() => Promise.reject(new Error('refused')));
  await setActiveRouteFromNumber(
    number,
    { voipSettingsInfo: new DataEventDispatcher(info) },
    { updateActiveRoute },
    { hasRight: () => allowed },
  );
  expect(updateActiveRoute.mock.calls.flat()).toEqual(expected);
});

it.each([
  ['0221 4710', '+49 221 4710'],
  ['+43 1 5550', '+43 1 5550'],
  ['141', '141'],
  ['112', '112'],
])('the number %s of another program becomes %s', async (given, expected) => {
  const activeRouteNumberContext = RouteNumberContext.of({ countryCode: '49' });
  const telephony = VoipSettingsInfoResponse.of({ activeRouteNumberContext });
  const voipSettingsInfo = new DataEventDispatcher(telephony);
  expect(await inCanonicalForm(given, { voipSettingsInfo })).toBe(expected);
});
