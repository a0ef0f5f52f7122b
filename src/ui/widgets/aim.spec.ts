import { ElementRef, signal } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { afterEach, expect, it, vi } from 'vitest';
import { followPointer, keepPlaces } from './aim';
import { followOwnDoing } from './own-doing';

afterEach(() => vi.useRealTimers());

it('who aims at a conversation clicks that one, though others write or leave in the same moment', () => {
  vi.useFakeTimers();
  followOwnDoing();
  followPointer();
  const list = document.createElement('div');
  list.innerHTML = '<p></p><button></button><a></a>';
  document.body.append(list);
  TestBed.configureTestingModule({ providers: [{ provide: ElementRef, useValue: new ElementRef(list) }] });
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
  const leave = (name: string) => {
    latest.update((all) => all.filter((one) => one.name !== name));
    return names();
  };
  const point = (type: string, at = 'button', pointerType = 'mouse') =>
    list.querySelector(at)!.dispatchEvent(new PointerEvent(type, { bubbles: true, pointerType }));
  expect(write('ruth')).toEqual(['ruth 1', 'emil 0']);
  point('pointermove');
  expect(write('emil')).toEqual(['ruth 1', 'emil 1']);
  expect(write('nele')).toEqual(['ruth 1', 'emil 1', 'nele 1']);
  expect(leave('ruth')).toEqual(['ruth 1', 'emil 1', 'nele 1']);
  point('click');
  // The hand trembles as it lifts, and what its own click has changed shows all the same.
  point('pointermove');
  expect(names()).toEqual(['nele 1', 'emil 1']);
  vi.advanceTimersByTime(1000);
  point('pointermove', 'p');
  expect(write('emil')).toEqual(['emil 2', 'nele 1']);
  // A finger tells nothing on its way to the next entry.
  point('pointerdown', 'p', 'touch');
  point('pointercancel', 'p', 'touch');
  expect(write('nele')).toEqual(['emil 2', 'nele 2']);
  document.body.dispatchEvent(new PointerEvent('click', { bubbles: true }));
  vi.advanceTimersByTime(1000);
  expect(names()).toEqual(['nele 2', 'emil 2']);
  point('pointermove');
  expect(write('emil')).toEqual(['nele 2', 'emil 3']);
  // A mouse that only lies there keeps nothing in its place.
  vi.runAllTimers();
  expect(names()).toEqual(['emil 3', 'nele 2']);
  // Whoever presses one entry, goes on to another at once and rests there, aims at that.
  point('pointerdown');
  point('click');
  point('pointermove', 'a');
  vi.advanceTimersByTime(1000);
  expect(write('nele')).toEqual(['emil 3', 'nele 3']);
  // Unless they have left by then.
  point('pointerdown');
  point('click');
  point('pointermove', 'a');
  document.body.dispatchEvent(new PointerEvent('pointermove', { bubbles: true }));
  vi.advanceTimersByTime(1000);
  expect(write('nele')).toEqual(['nele 4', 'emil 3']);
  list.remove();
});
