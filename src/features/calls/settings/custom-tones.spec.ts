import { expect, it } from 'vitest';
import type { AudioNotificationSettingsService } from '../contract/sound-settings';
import { storeTone, type ToneKind } from './custom-tones';

it('stores a tone for a contact, a line and calls from inside', async () => {
  const asked: unknown[][] = [];
  const service = new Proxy({} as AudioNotificationSettingsService, {
    get:
      (_, name) =>
      async (...args: unknown[]) =>
        void asked.push([name, ...args]),
  });
  const store = (kind: ToneKind, key: string) =>
    storeTone(service, { kind, key, file: 'bell.wav', volume: 40 });
  await store('Contact', '42');
  await store('Route', '42');
  await store('Internal', '');
  expect(asked).toEqual([
    ['setContactRingtoneSettings', 42, 'bell.wav', 40],
    ['setRouteRingtoneSettings', '42', 'bell.wav', 40],
    ['setInternalCallFile', 'bell.wav'],
    ['setInternalCallVolumePercent', 40],
  ]);
});
