import { expect, it, vi } from 'vitest';
import { DataEventDispatcher } from '#foundation/contract/events';
import type { NewNotification } from '#ui/frame/contract/notifications';
import { askForLogin } from './ask-for-login';

const account = (id: string, requiresAuth: boolean) => ({ id, requiresAuth, driverName: 'Ms Graph' });

it('says which accounts want a new login, for as long as they do', () => {
  const providers = new DataEventDispatcher([account('a', true), account('b', false)]);
  const listed = new Map<string, NewNotification>();
  const notifications = {
    publishNotification: (notification: NewNotification) => listed.set(notification.id!, notification),
    removeMatches: (matches: (notification: NewNotification) => boolean) => {
      for (const [id, one] of listed) if (matches(one)) listed.delete(id);
    },
  };
  const performAuthentication = vi.fn(async () => {});
  const service = { providers, performAuthentication };
  const texts = { getTranslation: (key: string) => key };
  const stop = askForLogin(service as never, notifications as never, texts);
  expect([...listed.keys()]).toEqual(['a-requiresAuth']);
  expect(listed.get('a-requiresAuth')?.lines[0]?.args).toBe('localAddressbook.driver.MsGraph');
  listed.get('a-requiresAuth')?.buttons?.[0]?.run?.();
  expect(performAuthentication).toHaveBeenCalledWith('a');

  providers.trigger([account('a', false), account('b', true)]);
  expect([...listed.keys()]).toEqual(['b-requiresAuth']);
  stop();
});
