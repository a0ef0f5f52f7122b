import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { ApiImpl } from '../api-state';
import type { MainWindowService } from '../contract/main-window';
import { OutsideCalls } from './outside-calls';

beforeEach(() => void vi.useFakeTimers());
afterEach(() => void vi.useRealTimers());

function setUp() {
  const api = new ApiImpl({ wentOnline: () => {}, cameBackOnline: () => {} });
  const startCall = vi.fn();
  const login = vi.fn();
  const main = async () => ({ startCall }) as Partial<MainWindowService> as MainWindowService;
  return { api, calls: new OutsideCalls(api, { login, main }), startCall, login };
}

it('starts a call once somebody has logged in, and only the one asked for last', async () => {
  const { api, calls, startCall, login } = setUp();
  void calls.initiateCall('11');
  void calls.initiateCall(' 22 ', '5');
  void calls.initiateCall('22');
  expect(login).toHaveBeenCalledTimes(2);
  await vi.advanceTimersByTimeAsync(20_000);
  api.triggerApiOnline({ online: true, userName: 'anna' });
  await vi.advanceTimersByTimeAsync(0);
  expect(startCall.mock.calls).toEqual([['22', '5']]);

  await calls.initiateCall('22');
  expect(startCall).toHaveBeenCalledTimes(2);
});

it('forgets a call that nobody can make for long', async () => {
  const { api, calls, startCall } = setUp();
  void calls.initiateCall('11');
  await vi.advanceTimersByTimeAsync(60_000);
  api.triggerApiOnline({ online: true, userName: 'anna' });
  await vi.advanceTimersByTimeAsync(0);
  expect(startCall).not.toHaveBeenCalled();
});
