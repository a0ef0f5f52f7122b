import { expect, it } from 'vitest';
import type { UserMediaDevices } from '../contract/media';
import { settingsInfo } from './settings-info';

const browser = { audioSupport: true, videoSupport: true, screenSupport: true } as UserMediaDevices;
const server = {
  webrtcServerSupport: true,
  webrtcSipPhonesAvailable: true,
  supportsVideo: true,
  supportsVideoAndScreen: true,
  availableDevices: [{ id: 7 }, { id: 8 }] as never,
};

it.each([
  ['everything', server, browser, true, ['Audio', 'Video', 'Screen', 'ScreenVideo'], [8]],
  [
    'one picture',
    { ...server, supportsVideoAndScreen: false },
    browser,
    true,
    ['Audio', 'Video', 'Screen'],
    [8],
  ],
  ['no camera', server, { ...browser, videoSupport: false }, true, ['Audio', 'Screen'], [8]],
  ['no pictures', { ...server, supportsVideo: false }, browser, true, ['Audio'], [8]],
  ['no microphone', server, { ...browser, audioSupport: false }, true, [], []],
  ['another phone', server, browser, false, [], []],
  ['no phones', { webrtcServerSupport: false, webrtcSipPhonesAvailable: false }, browser, true, [], []],
])('with %s a client offers what fits', (_, said, devices, allowed, types, registered) => {
  expect(settingsInfo(said, devices, [8, 9], allowed)).toMatchObject({
    availableMediaStreamTypes: types,
    registeredDeviceIds: registered,
  });
});
