import { concat, defer, NEVER, of, throwError } from 'rxjs';
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { askAgain, askAgainNow, sessionBegan } from './ask-again';

beforeEach(() => {
  vi.useFakeTimers();
});
afterEach(() => {
  vi.useRealTimers();
});

it('asks again after a refusal, less and less often until there is an answer', () => {
  const answers = [
    throwError(() => 'starting'),
    throwError(() => 'starting'),
    concat(
      of('ready'),
      throwError(() => 'restarting'),
    ),
    concat(of('ready again'), NEVER),
  ];
  const told: unknown[] = [];
  const tell = (what: unknown) => told.push(what);
  const running = defer(() => answers.shift()!)
    .pipe(askAgain(tell))
    .subscribe(tell);
  expect(told).toEqual(['starting']);
  vi.advanceTimersByTime(10_000);
  expect(told).toEqual(['starting', 'starting']);
  vi.advanceTimersByTime(10_000);
  expect(told).toHaveLength(2);
  vi.advanceTimersByTime(10_000);
  expect(told.slice(2)).toEqual(['ready', 'restarting']);
  vi.advanceTimersByTime(10_000);
  expect(told.at(-1)).toBe('ready again');
  running.unsubscribe();
});

it('asks again at once when somebody does not want to wait', async () => {
  const answers = [throwError(() => 'starting'), of('ready')];
  const ready = new Promise((resolve) => {
    defer(() => answers.shift()!)
      .pipe(askAgain(() => {}))
      .subscribe(resolve);
  });
  askAgainNow();
  expect(await ready).toBe('ready');
});

it('asks again in a new session, however long it would have waited', () => {
  const answers = [throwError(() => 'ending'), of('ready')];
  const told = vi.fn();
  defer(() => answers.shift()!)
    .pipe(askAgain(() => {}))
    .subscribe(told);
  sessionBegan();
  expect(told).toHaveBeenCalledWith('ready');
});
