import { expect, it, vi } from 'vitest';
import { ShutdownHelper } from './shutdown';

it('ends a window once, and lets slow ends run side by side', async () => {
  const page = new EventTarget();
  vi.stubGlobal('addEventListener', page.addEventListener.bind(page));
  const seen: string[] = [];
  ShutdownHelper.onShutdown.on(() => seen.push('shutdown'));
  const removed = () => seen.push('removed');
  for (const handler of [removed, () => Promise.reject('broken'), async () => seen.push('slow')]) {
    ShutdownHelper.registerAsyncShutdown(handler);
  }
  ShutdownHelper.unregisterAsyncShutdown(removed);
  expect(ShutdownHelper.shutdownInProgress).toBe(false);

  page.dispatchEvent(new Event('beforeunload'));
  ShutdownHelper.fireShutdown();
  expect([seen, ShutdownHelper.shutdownInProgress]).toEqual([['shutdown', 'slow'], true]);
});
