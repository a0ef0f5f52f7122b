/*
 * Plays one callback through a whole server on fake timers: Anna asks for it while Ruth talks to
 * David, and nothing rings. Once Ruth has hung up, Anna's desk phone rings first, and after both
 * have answered, their legs point to each other.
 */
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { SetAutomaticCallbackActionRequest } from '#api/messages/telephony-settings';
import { people } from '../company/people';
import { createAskers } from '../queries/testing';
import { Server } from '../server';
import { createCallCommands } from './commands';

beforeEach(() => void vi.useFakeTimers());
afterEach(() => void vi.useRealTimers());

it('whoever asked for it talks to a busy colleague as soon as both are free', async () => {
  const server = new Server({ port: 0 });
  const { call, useDeskPhone } = createCallCommands(server);
  const legOf = (name: string) => {
    const { id } = people.find(({ first }) => first.toLowerCase() === name)!;
    return server.calls.legsOf(id).find(({ phone }) => phone.deviceIds.length);
  };
  // Five seconds are well beyond the 1000 ms that Callbacks waits after a request or a changed
  // phone status before it looks for people who are free.
  const wait = () => vi.advanceTimersByTime(5000);

  call({ from: 'david', to: 'ruth' });
  useDeskPhone({ user: 'ruth', action: 'answer' });
  const request = SetAutomaticCallbackActionRequest.of({ mode: 'Auto', target: '131' });
  await createAskers(server)('anna')('/voip/settings', request);
  wait();
  expect(legOf('anna')).toBeUndefined();

  useDeskPhone({ user: 'ruth', action: 'hangUp' });
  wait();
  expect(legOf('anna')?.state).toBe('ringing');
  useDeskPhone({ user: 'anna', action: 'answer' });
  wait();
  useDeskPhone({ user: 'ruth', action: 'answer' });
  wait();
  expect(legOf('anna')?.other).toBe(legOf('ruth'));
  expect(legOf('anna')?.state).toBe('open');
});
