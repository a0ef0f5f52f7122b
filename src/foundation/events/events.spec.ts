import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest';
import type { EventDispatcherSettings } from '../contract/events';
import {
  DataEventDispatcher,
  EventDispatcher,
  SettableDataEventDispatcher,
  SettableDataEventDispatcherProxy,
  TunnellingDataEvent,
} from '../contract/events';

beforeEach(() => void vi.useFakeTimers({ now: 0 }));
afterEach(() => {
  vi.useRealTimers();
  vi.restoreAllMocks();
});

const state = (ready: boolean) => ({ ready, ids: [1, 2] });

describe('an event', () => {
  it('reaches every handler, then fails with the first failure', () => {
    const event = new EventDispatcher<number>();
    const seen: string[] = [];
    event.on((n) => seen.push(`a${n}`));
    event.on(() => {
      throw new Error('first');
    });
    event.on(() => {
      throw new Error('second');
    });
    event.on((n) => seen.push(`b${n}`));
    expect(() => event.trigger(1)).toThrow('first');
    expect(seen).toEqual(['a1', 'b1']);
  });

  it('delivers to the handlers that were there when the delivery began', () => {
    const event = new EventDispatcher<number>();
    const seen: string[] = [];
    const late = (n: number) => seen.push(`late${n}`);
    const removed = (n: number) => seen.push(`removed${n}`);
    event.on(() => {
      event.once(late);
      event.off(removed);
    });
    event.on(removed);
    event.trigger(1);
    expect(seen).toEqual(['removed1']);
  });

  it.each([
    [
      'Sync',
      [
        [0, 1],
        [10, 2],
        [20, 3],
      ],
    ],
    [
      'Async',
      [
        [50, 1],
        [60, 2],
        [70, 3],
      ],
    ],
    ['Collapse', [[70, 3]]],
  ] as const)('delivers a burst in the mode %s', (triggerMode, expected) => {
    const event = new EventDispatcher<number>({ triggerMode, asyncDelayMsecs: 50 });
    const seen: [number, number][] = [];
    event.on((n) => seen.push([Date.now(), n]));
    for (const n of [1, 2, 3]) {
      event.trigger(n);
      vi.advanceTimersByTime(10);
    }
    vi.advanceTimersByTime(1000);
    expect(seen).toEqual(expected);
  });

  it('calls a rate-limited handler at once and at the end of each delay, with the latest data', () => {
    const event = new EventDispatcher<string>();
    const seen: [number, string][] = [];
    const remove = event.rateLimited(100, (data) => seen.push([Date.now(), data]));
    for (const [time, data] of [
      [0, 'a'],
      [10, 'b'],
      [20, 'c'],
      [150, 'd'],
      [310, 'e'],
      [320, 'f'],
    ] as const) {
      vi.advanceTimersByTime(time - Date.now());
      event.trigger(data);
    }
    remove();
    vi.advanceTimersByTime(1000);
    expect(seen).toEqual([
      [0, 'a'],
      [100, 'c'],
      [200, 'd'],
      [310, 'e'],
    ]);
  });

  it('calls a one-shot handler once, also when a handler triggers again', () => {
    vi.spyOn(console, 'error').mockReturnValue();
    const event = new EventDispatcher<number>();
    const seen: number[] = [];
    let nested = false;
    event.on(() => {
      if (nested) return;
      nested = true;
      event.trigger(2);
    });
    event.once((n) => seen.push(n));
    event.trigger(1);
    expect(seen).toEqual([2]);
    expect(event.handlerCount()).toBe(1);
  });

  it('keeps the last data for the first handler when asked to', () => {
    const event = new EventDispatcher<number>({ bufferEvents: true });
    event.trigger(1);
    event.trigger(2);
    const first = vi.fn();
    const second = vi.fn();
    event.on(first);
    event.on(second);
    expect(first.mock.calls).toEqual([[2]]);
    expect(second).not.toHaveBeenCalled();
  });

  it('skips data that a handler got last, when asked to', () => {
    const event = new EventDispatcher<number>({ retriggerWithSameData: false });
    const handler = vi.fn();
    event.on(handler);
    for (const n of [1, 1, 2, 1]) event.trigger(n);
    expect(handler.mock.calls).toEqual([[1], [2], [1]]);
  });

  it('counts a handler once, and removes it once', () => {
    const complaints = [vi.spyOn(console, 'error'), vi.spyOn(console, 'warn')];
    for (const complaint of complaints) complaint.mockReturnValue();
    const counts: string[] = [];
    const event = new EventDispatcher({
      registerCallback: (count) => counts.push(`+${count}`),
      unregisterCallback: (count) => counts.push(`-${count}`),
    });
    const handler = vi.fn();
    const remove = event.on(handler);
    event.on(handler);
    event.trigger();
    remove();
    remove();
    expect(handler).toHaveBeenCalledOnce();
    expect(counts).toEqual(['+1', '-0']);
    expect(complaints.map((spy) => spy.mock.calls.length)).toEqual([1, 0]);
  });

  it.each<[EventDispatcherSettings, string]>([
    [{ setterCallLimit: { count: 0, intervalMsecs: 5 } }, 'invalid setterCallLimit count 0 intervalmsecs 5'],
    [{ bufferEvents: true }, 'bufferEvents option is not allowed for dataevents'],
  ])('refuses the settings %j', (settings, message) => {
    expect(() => new DataEventDispatcher(1, settings)).toThrow(message);
  });
});

describe('a data event', () => {
  it.each([
    [0, true],
    [false, true],
    ['', true],
    [null, false],
    [undefined, false],
  ])('made with %j counts as triggered: %j', (value, triggered) => {
    const event = new DataEventDispatcher<unknown>(value);
    const handler = vi.fn();
    event.on(handler);
    expect([event.triggered, handler.mock.calls.length]).toEqual([triggered, triggered ? 1 : 0]);
  });

  it('gives a new handler the present value inside `on`, also when it delivers later', () => {
    const event = new DataEventDispatcher('now', { triggerMode: 'Async', asyncDelayMsecs: 10 });
    const handler = vi.fn();
    event.on(handler);
    event.once(handler);
    expect(handler.mock.calls).toEqual([['now'], ['now']]);
    expect(event.handlerCount()).toBe(1);
  });

  it('tells the same object, an equal one and another apart', () => {
    const first = state(true);
    const event = new DataEventDispatcher(first);
    const seen: unknown[] = [];
    event.on(() => seen.push(event.value));
    event.trigger(first);
    event.triggerIfChanged(state(true));
    expect(seen).toEqual([first]);
    event.trigger(state(true));
    event.triggerIfChanged(state(false));
    expect(seen).toEqual([state(true), state(true), state(false)]);
  });

  it('ends with the latest value for everybody, also when a handler brings it about', () => {
    const event = new DataEventDispatcher(1);
    const seen: number[] = [];
    event.on((n) => n === 2 && event.trigger(3));
    event.on((n) => seen.push(n));
    event.trigger(2);
    expect(seen).toEqual([1, 3]);
  });

  it('can be awaited', async () => {
    const event = new DataEventDispatcher<number | null>();
    const settled: Record<string, unknown> = {};
    const note = (name: string, promise: Promise<unknown>) =>
      void promise.then((value) => {
        settled[name] = value ?? 'nothing';
      });
    note('triggered', event.awaitTriggered());
    note('defined', event.awaitDefined());
    note(
      'checked',
      event.awaitChecked((n) => n === null || n > 1),
    );
    note('value', event.awaitValue(1));
    const after = async (value: number | null) => {
      event.trigger(value);
      await vi.advanceTimersByTimeAsync(0);
      return { ...settled };
    };
    expect(await after(null)).toEqual({ triggered: 'nothing' });
    note('next', event.awaitNextEvent());
    expect(await after(1)).toEqual({ triggered: 'nothing', defined: 1, value: 'nothing', next: 1 });
    expect(await after(2)).toMatchObject({ checked: 2 });
    expect(event.handlerCount()).toBe(0);
    expect(await event.awaitDefined()).toBe(2);
  });

  it('shows its values to an observer until that one leaves', () => {
    const event = new DataEventDispatcher(1);
    const seen: number[] = [];
    const subscription = event.observe().subscribe((n) => seen.push(n));
    event.trigger(2);
    subscription.unsubscribe();
    event.trigger(3);
    expect(seen).toEqual([1, 2]);
  });
});

describe('a settable data event', () => {
  it('publishes what was stored, not what was asked for', async () => {
    const event = new SettableDataEventDispatcher(async (n: number) => Math.min(n, 10), true, 1);
    expect(await event.set(50)).toBe(10);
    expect(event.value).toBe(10);
    const failing = new SettableDataEventDispatcher<number>(() => Promise.reject(new Error('full')), true, 1);
    await expect(failing.set(2)).rejects.toThrow('full');
    expect(failing.value).toBe(1);
  });

  it('limits the calls within a fixed interval', async () => {
    const setter = vi.fn(async (n: number) => n);
    const event = new SettableDataEventDispatcher(setter, true, 0, {
      setterCallLimit: { count: 3, intervalMsecs: 1000 },
    });
    const passed: number[] = [];
    for (const time of [0, 100, 200, 300, 900, 1001]) {
      vi.setSystemTime(time);
      await event.set(time).then(
        () => passed.push(time),
        (error) => expect(error.message).toBe('Setter call limit of 3 calls per 1000ms exceeded'),
      );
    }
    expect(passed).toEqual([0, 100, 200, 1001]);
    expect(setter).toHaveBeenCalledTimes(4);
  });

  it('can be mirrored while it is there', async () => {
    const proxy = new SettableDataEventDispatcherProxy<string>();
    const seen: unknown[] = [];
    proxy.on((value) => seen.push(value));
    const first = new SettableDataEventDispatcher<string>(undefined, true, 'a');
    proxy.original = first;
    await proxy.set('b');
    proxy.original = new DataEventDispatcher('c');
    first.trigger('unseen');
    await expect(proxy.set('d')).rejects.toThrow('Cannot set on non dataevent.');
    proxy.destroy();
    await expect(proxy.set('d')).rejects.toThrow('Cannot set without original');
    expect(seen).toEqual(['a', 'b', 'c', undefined]);
  });
});

it('replays on the real event what was asked of its stand-in', async () => {
  const standIn = new TunnellingDataEvent<number>();
  const seen: string[] = [];
  const removed = vi.fn();
  standIn.on((n) => seen.push(`first${n}`));
  standIn.on(removed)();
  standIn.rateLimited(10, removed)();
  standIn.once((n) => seen.push(`once${n}`));
  const remove = standIn.on((n) => seen.push(`last${n}`));
  const defined = standIn.awaitDefined();
  expect([standIn.triggered, standIn.value]).toEqual([false, undefined]);

  const real = new DataEventDispatcher<number>();
  standIn.orig = real;
  real.trigger(1);
  remove();
  real.trigger(2);
  expect(seen).toEqual(['first1', 'once1', 'last1', 'first2']);
  expect(removed).not.toHaveBeenCalled();
  expect(await defined).toBe(1);
  expect(standIn.value).toBe(2);
  expect(() => {
    standIn.orig = new DataEventDispatcher<number>();
  }).toThrow('Dispatcher was already set beforehand');
});
