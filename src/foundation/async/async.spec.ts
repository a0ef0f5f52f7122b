import { concat, EMPTY, NEVER, of, throwError } from 'rxjs';
import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest';
import { ProcessingPromise, PromiseHelper } from '../contract/promises';
import { firstValueFrom } from './first-value';
import { IntervalRegistry } from './interval-registry';

const { delay, cyclicBoolCheck, timeoutPromise } = PromiseHelper;

beforeEach(() => {
  vi.useFakeTimers({ now: 0 });
  vi.spyOn(console, 'warn').mockReturnValue();
});
afterEach(() => void vi.useRealTimers());

/** When and how a promise settles. */
async function outcome(promise: Promise<unknown>): Promise<string> {
  const settled = promise.then(
    (value) => `${Date.now()}: ${value}`,
    (error) => `${Date.now()}: ${error}`,
  );
  await vi.advanceTimersByTimeAsync(10_000);
  return settled;
}

it.each<[string, unknown[], number | undefined, string]>([
  ['true at last', [false, null, true], undefined, '200: undefined'],
  ['never true', [], 2, '200: Error: Cyclic bool check'],
  ['one try', [false], 0, '0: Error: Cyclic bool check'],
  ['no answer', [undefined], undefined, '0: Error: Cyclic bool check'],
])('a repeated check: %s', async (_case, answers, tries, expected) => {
  const check = vi.fn(() => (answers.length ? answers.shift() : false) as boolean);
  expect(await outcome(cyclicBoolCheck(check, tries))).toBe(expected);
});

it.each<[string, () => Promise<unknown>, string]>([
  ['in time', () => delay(10).then(() => 'done'), '10: done'],
  ['failing in time', () => delay(10).then(() => Promise.reject('broken')), '10: broken'],
  ['too late', () => delay(2001), '2000: Error: Timeout'],
])('a promise with a limit: %s', async (_case, make, expected) => {
  expect(await outcome(timeoutPromise(make()))).toBe(expected);
  expect(vi.getTimerCount()).toBe(0);
});

it('runs the tasks of a queue one after the other, after those of an earlier queue', async () => {
  const log: string[] = [];
  const task =
    (name: string, fails = false) =>
    async () => {
      log.push(`${name} starts`);
      await delay(10);
      log.push(`${name} ends`);
      if (fails) throw new Error(name);
      return name;
    };
  const earlier = PromiseHelper.serialize();
  const first = earlier.invoke(task('a', true));
  const queue = PromiseHelper.serialize(earlier);
  const rest = Promise.all([queue.invoke(task('b')), queue.invoke(task('c'))]);
  expect(log).toEqual([]);
  expect(await outcome(first)).toBe('10: Error: a');
  expect(await rest).toEqual(['b', 'c']);
  expect(log).toEqual(['a starts', 'a ends', 'b starts', 'b ends', 'c starts', 'c ends']);
});

it('holds tasks back until a first one has ended, even badly', async () => {
  const gate = PromiseHelper.afterFirstPromise();
  const early = gate.invoke(async () => Date.now());
  await vi.advanceTimersByTimeAsync(50);
  const first = gate.invokeFirst(() => delay(10).then(() => Promise.reject('broken')));
  const second = gate.invokeFirst(async () => Date.now());
  expect(await outcome(first)).toBe('60: broken');
  expect(await Promise.all([early, second])).toEqual([60, 60]);
});

describe('a setter that runs once at a time', () => {
  it.each([
    [
      0,
      [
        [0, 1],
        [10, 3],
        [20, 4],
      ],
    ],
    [
      100,
      [
        [0, 1],
        [110, 4],
      ],
    ],
  ])('with a pause of %i', async (pause, expected) => {
    const calls: [number, number][] = [];
    const set = PromiseHelper.serializedSetter(async (n: number) => {
      calls.push([Date.now(), n]);
      await delay(10);
      return n * 2;
    }, pause);
    const answers = [set(1), set(2), set(3)];
    await vi.advanceTimersByTimeAsync(15);
    answers.push(set(4));
    await vi.advanceTimersByTimeAsync(1000);
    expect(calls).toEqual(expected);
    expect(await Promise.all(answers)).toEqual(pause ? [2, 8, 8, 8] : [2, 6, 6, 8]);
  });

  it('goes on after a failure', async () => {
    const set = PromiseHelper.serializedSetter(async (n: number) => {
      if (n === 1) throw new Error('full');
      return n;
    });
    const answers = await Promise.allSettled([set(1), set(2)]);
    expect(answers.map(({ status }) => status)).toEqual(['rejected', 'fulfilled']);
    expect(await set(3)).toBe(3);
  });
});

it.each([
  ['a value', concat(of(1, 2), NEVER), '0: 1'],
  ['no value', EMPTY, '0: Error: no data received - complete before value'],
  ['a text as failure', throwError(() => 'gone'), '0: Error: gone'],
  ['a failure', throwError(() => new TypeError('wrong')), '0: TypeError: wrong'],
])('the first value of an observable with %s', async (_case, source, expected) => {
  expect(await outcome(firstValueFrom(source))).toBe(expected);
});

it('keeps a list of the repeating timers', () => {
  const seen: unknown[] = [];
  const first = IntervalRegistry.createInterval('first', (extra) => seen.push(extra), 10, 'a', 1);
  const second = IntervalRegistry.createInterval('second', () => seen.push('second'), 10);
  vi.advanceTimersByTime(10);
  expect(IntervalRegistry.stopIntervalById(first.id)).toBe(true);
  expect(IntervalRegistry.stopInterval(first)).toBe(false);
  vi.advanceTimersByTime(10);
  expect(seen).toEqual([['a', 1], 'second', 'second']);
  expect([...IntervalRegistry.activeIntervals]).toEqual([second]);
  IntervalRegistry.stopAll();
  expect([IntervalRegistry.activeIntervals.size, vi.getTimerCount()]).toEqual([0, 0]);
});

it('tells whether somebody still waits for a result, and each of them when it fails', async () => {
  const failures: unknown[] = [];
  const result = delay(10).then(() => Promise.reject('broken'));
  const work = new ProcessingPromise(result, (reason) => failures.push(reason));
  expect(work.processing).toBe(false);
  const waits = [work.promise(), work.promise()];
  expect(work.processing).toBe(true);
  expect(await Promise.all(waits.map(outcome))).toEqual(['10: broken', '10: broken']);
  expect([work.processing, failures]).toEqual([false, ['broken', 'broken']]);
});
