import { expect, it, vi } from 'vitest';
import { offerGlobals } from './globals';
import type { Requesters } from './requesters';

it('the older requesters are there once somebody has asked for them, and so is a login without a connection', async () => {
  vi.stubGlobal('document', {});
  const page = {} as {
    readonly Orvane: Requesters & { readonly ready: Promise<void> };
    readonly OrvaneApi: { performLogin(options: object, done: (result: object) => void): void };
  };
  offerGlobals(page);
  expect(page.Orvane.Requester).toBeUndefined();
  await page.Orvane.ready;
  expect(page.Orvane.Requester.name).toBe('WebSocket');
  const result = await new Promise((resolve) => page.OrvaneApi.performLogin({ user: 'anna' }, resolve));
  expect(result).toEqual({ success: false, error: 'no user or password' });
});
