import { expect, it } from 'vitest';
import { createTestStore } from '#features/settings/shared/testing';
import { DataEventDispatcher } from '#foundation/contract/events';
import type { ExternalAppConfig } from '#host/contract/external-app-config';
import { defaultSounds } from '../contract/sound-settings';
import { mapAddresses, repairAddress, toThisServer } from './sound-addresses';
import { AudioNotificationSettingsServiceImpl } from './sound-settings-service';

function setUp(config: ExternalAppConfig = {}) {
  const { store } = createTestStore();
  const login = { baseUrl: 'https://phone.example/' };
  const externalConfig = new DataEventDispatcher(config);
  return new AudioNotificationSettingsServiceImpl({ store, login, externalConfig });
}

it('keeps what the user has chosen, and each ring tone whole', async () => {
  const sounds = setUp();
  await sounds.store({ ringToneVolumePercent: 40, internalCallFile: 'colleague.wav' });
  await sounds.setContactRingtoneSettings(42, 'bert.wav');
  await sounds.setContactRingtoneSettings(42, undefined, 20);
  await sounds.setContactRingtoneSettings(43, undefined, 30);
  await sounds.removeContactRingtoneSettings('43');
  await sounds.setRouteRingtoneSettings('1001', undefined, 50);
  expect(sounds.audioNotificationSettings.value).toEqual({
    ...defaultSounds,
    ringToneVolumePercent: 40,
    internalCallFile: 'colleague.wav',
    contactRingtoneSettings: { 42: { ringtoneFile: 'bert.wav', ringtoneVolumePercentage: 20 } },
    routeRingtoneSettings: {
      1001: { ringtoneFile: defaultSounds.ringToneFile, ringtoneVolumePercentage: 50 },
    },
  });
});

it('does not ring where administrators have switched it off', async () => {
  const sounds = setUp({ ringToneSoftPhone: false });
  await sounds.store({ ringToneWebRtcEnabled: true });
  expect(sounds.audioNotificationSettings.value?.ringToneWebRtcEnabled).toBe(false);
});

it('finds sounds again whose addresses former versions have stored', async () => {
  const broken = 'undefinedassets/ring.wav';
  const gone = 'https://phone.example/v2/data/assets/general/sound-files/WindChimes.mp3';
  const settings = {
    ...defaultSounds,
    hangupFile: broken,
    chatMessageNotificationFile: gone,
    routeRingtoneSettings: { 7: { ringtoneFile: broken } },
  };
  const repaired = mapAddresses(settings, (file) => repairAddress(file, 'https://phone.example/data/'));
  const found = 'https://phone.example/data/assets/ring.wav';
  expect(repaired).toEqual({
    ...defaultSounds,
    hangupFile: found,
    routeRingtoneSettings: { 7: { ringtoneFile: found } },
  });

  const sounds = setUp();
  await sounds.store({ ringToneFile: 'undefinedring.wav' });
  expect(sounds.audioNotificationSettings.value?.ringToneFile).toBe(
    'https://phone.example/v2/api/data/ring.wav',
  );
});

it.each([
  ['http://dev:8190/ring.wav', 'https://dev:8191/v2/', 'https://dev:8191/ring.wav'],
  ['http://dev:8190/ring.wav', 'https://phone.example/v2/', 'http://dev:8190/ring.wav'],
])('%s is at %s %s', (file, baseUrl, expected) => {
  expect(toThisServer(file, baseUrl)).toBe(expected);
});
