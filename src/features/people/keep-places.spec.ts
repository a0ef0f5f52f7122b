import { ElementRef, signal } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { afterEach, expect, it, vi } from 'vitest';
import { AppRef } from '#ui/frame/contract/layout';
import { keepPlaces } from './keep-places';

afterEach(() => vi.useRealTimers());

it('who aims at a conversation clicks that one, though messages come in the same moment', () => {
  vi.useFakeTimers();
  const app = document.createElement('div');
  TestBed.configureTestingModule({
    providers: [{ provide: AppRef, useValue: { elementRef: new ElementRef(app) } }],
  });
  const latest = signal([{ name: 'emil', unread: 0 }]);
  const shown = TestBed.runInInjectionContext(() => keepPlaces(latest, ({ name }) => name));
  const names = () => shown().map(({ name, unread }) => `${name} ${unread}`);
  const write = (name: string) => {
    latest.update((all) => [
      { name, unread: (all.find((one) => one.name === name)?.unread ?? 0) + 1 },
      ...all.filter((one) => one.name !== name),
    ]);
    return names();
  };
  expect(write('ruth')).toEqual(['ruth 1', 'emil 0']);
  app.dispatchEvent(new Event('pointermove'));
  expect(write('emil')).toEqual(['ruth 1', 'emil 1']);
  expect(write('nele')).toEqual(['ruth 1', 'emil 1', 'nele 1']);
  app.dispatchEvent(new Event('click'));
  expect(names()).toEqual(['nele 1', 'emil 1', 'ruth 1']);
  app.dispatchEvent(new Event('pointermove'));
  expect(write('ruth')).toEqual(['nele 1', 'emil 1', 'ruth 2']);
  // A mouse that only lies there keeps nothing in its place.
  vi.runAllTimers();
  expect(names()).toEqual(['ruth 2', 'nele 1', 'emil 1']);
});
