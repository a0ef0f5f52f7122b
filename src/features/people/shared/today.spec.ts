import { TestBed } from '@angular/core/testing';
import { afterEach, expect, it, vi } from 'vitest';
import { TODAY } from './today';

afterEach(() => {
  TestBed.resetTestingModule();
  vi.useRealTimers();
});

it.each<[string, () => void]>([
  ['its timers go on', () => vi.advanceTimersByTime(60_000)],
  ['somebody looks at the window', () => document.dispatchEvent(new Event('visibilitychange'))],
])('knows the new day after the computer has slept over midnight, once %s', (_, happens) => {
  vi.useFakeTimers({ now: new Date(2026, 4, 5, 18, 37) });
  const today = TestBed.inject(TODAY);
  expect(today()).toBe(new Date(2026, 4, 5).getTime());
  vi.setSystemTime(new Date(2026, 4, 6, 7, 44));
  happens();
  expect(today()).toBe(new Date(2026, 4, 6).getTime());
});
