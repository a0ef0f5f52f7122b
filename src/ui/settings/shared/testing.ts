import { LocalBrowserStorage } from '../../../foundation/contract/storage';
import { FakePage, FakeStorage } from '../../../foundation/storage/testing';
import type { SettingsStoreService } from '../contract/settings-store';
import { SettingsStoreServiceImpl } from '../store/settings-store-service';

/** A store for the settings of this device, without a server. Nothing can be read before the login. */
export function createTestStore(stored: Readonly<Record<string, unknown>> = {}, { loggedIn = true } = {}) {
  const device = new LocalBrowserStorage(new FakePage(undefined, new FakeStorage()), false);
  const logIn = () => device.updateLogin({ userName: 'anna', baseUrl: 'https://phone.example' });
  if (loggedIn) logIn();
  for (const [key, value] of Object.entries(stored)) device.storeObject('', key, false, value);
  const server = { onClearDevice: { on: () => () => {} } };
  const store: SettingsStoreService = new SettingsStoreServiceImpl(device, server as never);
  return { store, logIn };
}
