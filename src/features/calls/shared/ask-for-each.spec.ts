import { signal } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { afterEach, expect, it, vi } from 'vitest';
import { askForEach } from './ask-for-each';

afterEach(() => void vi.useRealTimers());

it('asks for each once, and for what was refused again', async () => {
  vi.useFakeTimers();
  const ask = vi.fn(async (_ids: readonly number[]) => {});
  ask.mockRejectedValueOnce('busy');
  const wanted = signal([1, 2, 2]);
  TestBed.runInInjectionContext(() => askForEach(wanted, ask));
  TestBed.tick();
  await vi.advanceTimersByTimeAsync(0);
  wanted.set([2, 3]);
  TestBed.tick();
  await vi.advanceTimersByTimeAsync(60_000);
  expect(ask.mock.calls).toEqual([[[1, 2]], [[3]], [[1, 2]]]);
});
