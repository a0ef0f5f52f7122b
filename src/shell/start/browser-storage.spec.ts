import { expect, it } from 'vitest';
import type { LoginStatus } from '#api/contract/api-client';
import type { LoginService } from '#api/contract/login';
import { DataEventDispatcher, EventDispatcher } from '#foundation/contract/events';
import { createStorageService } from './browser-storage';

it('what somebody still wants to store at the logout never reaches the next user', async () => {
  const user = new DataEventDispatcher<{ userName: string } | undefined>({ userName: 'anna' });
  const onBeforeLogout = new EventDispatcher<{ clearLocalStorage: string }>();
  const onLoggedInChanged = new DataEventDispatcher<LoginStatus>('Authenticated');
  const login = { user, onBeforeLogout, onLoggedInChanged, baseUrl: 'https://phone.example/' };
  const storage = createStorageService(login as unknown as LoginService);
  const note = storage.dataEvent('note', 'Browser', '');
  await note.set('Hallo');
  expect(JSON.stringify(localStorage)).toContain('Hallo');

  onBeforeLogout.trigger({ clearLocalStorage: 'All' });
  void note.set('Geheim');
  user.trigger(undefined);
  user.trigger({ userName: 'bert' });
  await new Promise((resolve) => setTimeout(resolve));
  expect(JSON.stringify(localStorage)).not.toMatch(/Hallo|Geheim/);
  storage.destroy();
});

it('keeps what a guest chooses', async () => {
  const login = {
    user: new DataEventDispatcher(undefined),
    onBeforeLogout: new EventDispatcher(),
    onLoggedInChanged: new DataEventDispatcher<LoginStatus>('Anonymous'),
    baseUrl: 'https://phone.example/',
  };
  const storage = createStorageService(login as unknown as LoginService);
  await storage.dataEvent('microphone', 'Browser', '').set('headset');
  expect(JSON.stringify(localStorage)).toContain('headset');
  storage.destroy();
});
