import { TestBed } from '@angular/core/testing';
import { defer, NEVER, startWith, throwError } from 'rxjs';
import { expect, it, vi } from 'vitest';
import { askAgainNow } from '#api/contract/api-client';
import { SettableDataEventDispatcher } from '#foundation/contract/events';
import { dataEventToSignal, latestOf } from './signals';

it('shows the value of an event, and sets it through the event', async () => {
  const event = new SettableDataEventDispatcher(async (list: number[]) => list.slice(0, 2));
  const value = TestBed.runInInjectionContext(() => dataEventToSignal(event, { initialValue: [] }));
  expect(value()).toEqual([]);
  value.set([1, 2, 3]);
  expect(value()).toEqual([]);
  await event.awaitTriggered();
  const first = value();
  expect(first).toEqual([1, 2]);

  event.trigger([1, 2]);
  expect(value()).toBe(first);
  value.update((list) => [...list.slice(1), 9]);
  await event.awaitNextEvent();
  expect(value()).toEqual([2, 9]);
  TestBed.resetTestingModule();
  expect(event.handlerCount()).toBe(0);
});

it('shows what a stream tells also when that was refused at first', async () => {
  let refuses = true;
  const stream = defer(() => (refuses ? throwError(() => 'not now') : NEVER.pipe(startWith('here'))));
  const value = TestBed.runInInjectionContext(() => latestOf(() => stream));
  TestBed.tick();
  expect(value()).toBeUndefined();
  refuses = false;
  askAgainNow();
  await vi.waitFor(() => expect(value()).toBe('here'));
});
