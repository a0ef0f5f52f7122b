import { expect, it } from 'vitest';
import type { LoginService } from '#api/contract/login';
import { DataEventDispatcher, EventDispatcher } from '#foundation/contract/events';
import { createStorageService } from './browser-storage';

it('what somebody still wants to store at the logout never reaches the next user', async () => {
  const user = new DataEventDispatcher<{ userName: string } | undefined>({ userName: 'anna' });
  const onBeforeLogout = new EventDispatcher<{ clearLocalStorage: string }>();
  const login = { user, onBeforeLogout, baseUrl: 'https://phone.example/' };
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
