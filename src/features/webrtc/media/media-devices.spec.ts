import { afterEach, expect, it, vi } from 'vitest';
import { MediaDeviceServiceImpl } from './media-devices';

afterEach(() => void vi.unstubAllGlobals());

it.each([
  { state: 'prompt', asks: 1 },
  { state: 'granted', asks: 0 },
  { state: 'denied', asks: 0 },
])('asks for the microphone only while that is open: $state', async ({ state, asks }) => {
  const stop = vi.fn();
  const getUserMedia = vi.fn(async () => ({ getTracks: () => [{ stop }] }));
  vi.stubGlobal('navigator', {
    permissions: { query: async () => ({ state }) },
    mediaDevices: {
      getUserMedia,
      enumerateDevices: async () => [],
      getSupportedConstraints: () => ({}),
      addEventListener() {},
    },
  });
  await new MediaDeviceServiceImpl().checkAndAskBrowserMicPermission();
  expect(getUserMedia).toHaveBeenCalledTimes(asks);
  // Nothing listens until there is a call.
  expect(stop).toHaveBeenCalledTimes(asks);
});
