import { expect, it, vi } from 'vitest';
import { systemClock } from '#foundation/clock';
import { EntitySubscription } from './entity-subscription';

it('somebody who follows an entity hears each change once, or that nothing comes', () => {
  let now = 1000;
  const next = vi.fn();
  const subscription = new EntitySubscription({ next }, 7, 500, { ...systemClock, now: () => now });
  now = 1500;
  expect(subscription.isTimedOut(0)).toBe(false);
  now = 1501;
  expect(subscription.isTimedOut(0)).toBe(true);
  expect(subscription.isTimedOut(1200)).toBe(false);

  for (const name of ['Anna', 'Anna', 'Jonas']) subscription.trigger({ name });
  expect(next.mock.calls).toEqual([[{ name: 'Anna' }], [{ name: 'Jonas' }]]);
  expect(subscription.isTimedOut(0)).toBe(false);
});
