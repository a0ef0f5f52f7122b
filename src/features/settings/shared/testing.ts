import { BehaviorSubject } from 'rxjs';
import { EventDispatcher } from '#foundation/contract/events';
import { LocalBrowserStorage } from '#foundation/storage/browser-storage';
import { FakePage, FakeStorage } from '#foundation/storage/testing';
import type { SettingsStoreService } from '#ui/frame/contract/settings-store';
import { ServerSettings } from '../store/server-settings';
import { SettingsStoreServiceImpl } from '../store/settings-store-service';

class FakeServerSettings extends ServerSettings {
  readonly onClearDevice = new EventDispatcher();
  private readonly texts = new Map<string, BehaviorSubject<string | undefined>>();

  observe(name: string): BehaviorSubject<string | undefined> {
    const text = this.texts.get(name) ?? new BehaviorSubject<string | undefined>(undefined);
    this.texts.set(name, text);
    return text;
  }

  async store(name: string, text: string): Promise<boolean> {
    this.observe(name).next(text);
    return true;
  }

  async clearDevice(): Promise<void> {}
}

/** A store that lasts as long as the test, with a server that answers at once. Nothing can be read before the login. */
export function createTestStore(stored: Readonly<Record<string, unknown>> = {}, { loggedIn = true } = {}) {
  const device = new LocalBrowserStorage(new FakePage(undefined, new FakeStorage()), false);
  const logIn = () => device.updateLogin({ userName: 'anna', baseUrl: 'https://phone.example' });
  if (loggedIn) logIn();
  for (const [key, value] of Object.entries(stored)) device.storeObject('', key, false, value);
  const store: SettingsStoreService = new SettingsStoreServiceImpl(device, new FakeServerSettings());
  return { store, logIn };
}
