import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import type { MediaDevice } from '../contract/media';
import { Player } from './player';

beforeEach(() => {
  vi.spyOn(HTMLMediaElement.prototype, 'sinkId', 'get').mockReturnValue(undefined as never);
  vi.spyOn(HTMLMediaElement.prototype, 'setSinkId').mockRejectedValue(new Error('Not here'));
});
afterEach(() => vi.restoreAllMocks());

it.each([
  ['the usual speaker', undefined, []],
  ['another speaker', { deviceId: 'usb', label: 'Headset' } as MediaDevice, [['Headset']]],
])('a browser without a choice of speakers plays on the usual one: %s', async (_, device, errors) => {
  const onDeviceError = vi.fn();
  const player = new Player(onDeviceError);
  player.setOutput({ device });
  player.playSound('tone.wav', { loop: false });
  await new Promise((resolve) => setTimeout(resolve));
  expect(onDeviceError.mock.calls).toEqual(errors);
});
