import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { CallActionForwardCallRequest } from '#api/messages/call-actions';
import { CallParty } from '#api/messages/call-signals';
import type { RoutePhoneStatusUpdate } from '#api/messages/phone-status';
import {
  VoipSettingsUpdateReworkingRequest,
  VoipSettingsUpdateTeamDevicesRequest,
} from '#api/messages/telephony-settings-updates';
import { phoneId, supportLineId, supportTeamId } from '../company/ids';
import { people } from '../company/people';
import { createAskers } from '../queries/testing';
import { Server } from '../server';

beforeEach(() => void vi.useFakeTimers());
afterEach(() => void vi.useRealTimers());

const byName = (name: string) => people.find(({ first }) => first === name)!;

function setUp() {
  const server = new Server({ port: 0 });
  const { calls, deskPhones, company } = server;
  const ask = createAskers(server);
  const customer = deskPhones.outside(CallParty.of({ preferredNumber: '+49 40 66969 377' }));
  const ringing = () =>
    people
      .filter(({ id }) => calls.legsOf(id).some(({ state }) => state === 'ringing'))
      .map(({ first }) => first);
  const pass = (msecs = 1000) => vi.advanceTimersByTimeAsync(msecs);
  const change = (name: string, request: Parameters<ReturnType<typeof ask>>[1]) =>
    ask(name.toLowerCase())('/voip/settings', request);
  const line = () => company.get('RoutePhoneStatus', supportLineId) as RoutePhoneStatusUpdate;
  return { server, ask, customer, ringing, pass, change, line };
}

const rework = (updateReworking: 'Extend' | 'Stop') =>
  VoipSettingsUpdateReworkingRequest.of({ updateReworking });

it('after a call, people have time for themselves, and then ring for whoever still waits', async () => {
  const { customer, ringing, pass, change, line } = setUp();
  await change('Miriam', rework('Extend'));
  await pass();
  expect(line()).toMatchObject({ availableAgentCount: 2, reworkingAgentCount: 1 });
  customer.dial('200');
  await pass();
  expect(ringing()).toEqual(['Clara', 'Emil']);
  await change('Miriam', rework('Stop'));
  await pass();
  expect(ringing()).toEqual(['Clara', 'Miriam', 'Emil']);
  expect(line()).toMatchObject({ activeAgentCount: 3, reworkingAgentCount: 0 });
});

it('whoever has left a team gets none of its calls', async () => {
  const { customer, ringing, pass, change, line } = setUp();
  const leave = { teamId: supportTeamId, deviceId: phoneId(byName('Emil')), add: false };
  await change('Emil', VoipSettingsUpdateTeamDevicesRequest.of(leave));
  await pass();
  expect(line().availableAgentCount).toBe(2);
  customer.dial('200');
  await pass();
  expect(ringing()).toEqual(['Clara', 'Miriam']);
});

it('a call that was forwarded after a talk counts for its line, and for whoever talked last', async () => {
  const { server, ask, customer, pass } = setUp();
  const { deskPhones, callCenter } = server;
  const [emil, miriam] = [byName('Emil'), byName('Miriam')];
  const callId = customer.dial('200');
  await pass();
  deskPhones.of(emil.id, phoneId(emil)).answer();
  await pass();
  const forward = CallActionForwardCallRequest.of({ callId, targetNumber: miriam.extension });
  await ask('emil')('/call/action', forward);
  await pass();
  deskPhones.of(miriam.id, phoneId(miriam)).answer();
  await pass(5000);
  customer.hangUp();
  await pass();
  expect(callCenter.calls.at(-1)).toMatchObject({
    routeId: supportLineId,
    end: 'accepted',
    agentId: miriam.id,
    agentVoiceMs: 5000,
  });
});
