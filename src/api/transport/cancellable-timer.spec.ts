import { expect, it, vi } from 'vitest';
import { CancellableTimer, type CancellableTimerOptions } from './cancellable-timer';
import { SimulatedClock } from './testing';

function setUp(options: Partial<CancellableTimerOptions> = {}) {
  const clock = new SimulatedClock();
  const action = vi.fn(() => 'done');
  const told = { onNewSchedule: vi.fn(), onCancel: vi.fn() };
  const timer = new CancellableTimer(action, { timeoutMsecs: 100, ...told, ...options }, clock);
  return { clock, action, timer, ...told };
}

it('runs once for all triggers that come while it waits', async () => {
  const { clock, action, timer, onNewSchedule } = setUp();
  const results = [timer.trigger(), timer.trigger(), timer.trigger()];
  await clock.pass(99);
  expect(action).not.toHaveBeenCalled();
  await clock.pass(1);
  expect(await Promise.all(results)).toEqual(['done', 'done', 'done']);
  expect([action.mock.calls.length, onNewSchedule.mock.calls]).toEqual([1, [[100]]]);
  void timer.trigger();
  await clock.pass(100);
  expect(action).toHaveBeenCalledTimes(2);
});

it('can be called off', async () => {
  const { clock, action, timer, onCancel } = setUp();
  const result = timer.trigger();
  timer.reset('no longer needed');
  timer.reset('again');
  await expect(result).rejects.toBe('no longer needed');
  await clock.pass(1000);
  expect([action.mock.calls, onCancel.mock.calls]).toEqual([[], [['no longer needed']]]);
});

it('without a delay it runs in any case', async () => {
  const { action, timer, onCancel } = setUp({ timeoutMsecs: () => 0 });
  const result = timer.trigger();
  timer.reset('too late');
  expect(await result).toBe('done');
  expect([action.mock.calls.length, onCancel.mock.calls.length]).toEqual([1, 1]);
});

it('does nothing when it may not', async () => {
  const { timer, onNewSchedule } = setUp({ preCheck: () => false });
  expect(await timer.trigger()).toBe(false);
  expect(onNewSchedule).not.toHaveBeenCalled();
});
