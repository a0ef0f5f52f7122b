import { NEVER } from 'rxjs';
import { afterEach, expect, it, vi } from 'vitest';
import { CallSubscribeResponse } from '#api/messages/call-signals';
import { DataEventDispatcher } from '#foundation/contract/events';
import type { UserMediaDevices } from '../contract/media';
import { Registration } from './registration';

afterEach(() => void vi.useRealTimers());

it('asks again what the user can phone with until the server has answered', async () => {
  vi.useFakeTimers();
  const requestCalls = vi.fn(async () => CallSubscribeResponse.of({ supported: true }));
  requestCalls.mockRejectedValueOnce(new Error('Too busy')).mockRejectedValueOnce(new Error('Too busy'));
  const registration = new Registration({
    client: { requestCalls, api: { onNewConnectionReady: { observe: () => NEVER } } } as never,
    userMediaDevices: new DataEventDispatcher({} as UserMediaDevices),
    phoneAllowed: true,
    onSignal: () => {},
  });
  void registration.checkServer();
  await vi.advanceTimersByTimeAsync(5000);
  expect(registration.serverStatus.value).toBe('Error');
  await vi.advanceTimersByTimeAsync(10_000);
  expect(registration.serverStatus.value).toBe('Ready');
  await vi.advanceTimersByTimeAsync(100_000);
  expect(requestCalls).toHaveBeenCalledTimes(3);
});
