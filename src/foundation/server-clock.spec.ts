import { expect, it } from 'vitest';
import { EventDispatcher } from './contract/events';
import { ServerClockService } from './server-clock';

it('follows the latest usable report of any source until it ends', () => {
  const [devices, people] = [new EventDispatcher<number>(), new EventDispatcher<number>()];
  const clock = new ServerClockService({ serverClockDelta: devices }, undefined, {
    serverClockDelta: people,
  });
  const seen: number[] = [];
  clock.onServerClockDelta.on((delta) => seen.push(delta));
  devices.trigger(Number.NaN);
  devices.trigger(5);
  people.trigger(5);
  people.trigger(-7);
  clock.destroy();
  devices.trigger(9);
  expect([seen, clock.serverClockDelta]).toEqual([[0, 5, -7], -7]);
});
