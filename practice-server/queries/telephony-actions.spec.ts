/*
 * Checks the actions on lines and what is offered for desk phones. The first test calls the
 * handler directly with a bare company and a made-up exchange; the second one goes through a whole
 * server with logged-in users.
 */
import { expect, it } from 'vitest';
import type { AutoconfigDeviceDetails } from '#api/messages/autoconfig-devices';
import { DaoQueryRequest, type DaoQueryResponse } from '#api/messages/data-access';
import {
  RouteActionCreateAutoConfigDevices,
  RouteActionRequest,
  type RouteActionResponse,
  RouteActionUpdatePersonNumbers,
} from '#api/messages/route-administration';
import { systemClock } from '#foundation/clock';
import { createAccounts } from '../company/accounts';
import { createCompany } from '../company/records';
import { Server } from '../server';
import { telephonyActions } from './telephony-actions';
import { createAskers } from './testing';

it('people get the numbers of their lines, and phones that ring for them', () => {
  const company = createCompany(createAccounts());
  // Clock and company are all that telephonyActions takes from the server, so the cast is enough
  // here.
  const server = { clock: systemClock, company } as Server;
  const handler = new Map(telephonyActions(server)).get('/voip/route/action')!;
  const act = (request: Partial<RouteActionRequest>, role = 'admin') => {
    const exchange = { asker: { login: { account: { role } } } } as never;
    // Both lines go along with each request: 701 belongs to a person, while 82 is there to be
    // refused.
    const content = RouteActionRequest.of({ routeIds: [701, 82], ...request });
    return (handler(content, exchange) as RouteActionResponse).routeIds;
  };

  const updatePersonNumbers = RouteActionUpdatePersonNumbers.of({ phone1: 'Clear', phone3: 'Set' });
  expect(act({ updatePersonNumbers })?.get(701)).toBe('');
  // 'Clear' empties phone1, and 'Set' puts the first destination of the line into phone3.
  expect(company.get('Contact', 101)).toMatchObject({
    personAddress: { phone1: undefined, phone3: '+49 221 4710-143' },
  });

  expect(() => act({ updatePersonNumbers }, 'user')).toThrow('Only administrators');

  const createAutoConfigDevices = RouteActionCreateAutoConfigDevices.of({ deviceType: 'Modell 31' });
  // A line without a person gets a reason instead of a blank, and the other line is still worked
  // on.
  expect(act({ createAutoConfigDevices })?.get(82)).not.toBe('');
  const phone = company.all('AutoconfigDevice').at(-1);
  expect(phone).toMatchObject({ personId: 101, sipPhonesIds: [expect.any(Number)] });
});

it.each([
  ['lena', true],
  ['david', false],
])('offers %s what can be done with a desk phone: %s', async (user, isOffered) => {
  const ask = createAskers(new Server({ port: 0 }))(user);
  const path = '/voip/autoconfigDevice/details/query';
  const [answer] = await ask<DaoQueryResponse>(path, new DaoQueryRequest());
  const [phone] = answer!.full as AutoconfigDeviceDetails[];
  expect(!!phone!.buttons?.length).toBe(isOffered);
});
