import { Component } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { fireEvent, screen } from '@testing-library/dom';
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { TooltipDirective } from './tooltip';

@Component({
  imports: [TooltipDirective],
  template: `
    <button type="button" text-tooltip="Mute"><i></i></button>
    <button type="button" text-tooltip="Ends the call for everybody">End</button>
  `,
})
class PageComponent {}

beforeEach(() => void vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] }));
afterEach(() => {
  TestBed.resetTestingModule();
  vi.useRealTimers();
});

it('names an icon, and shows one text at a time after a while', async () => {
  const fixture = TestBed.createComponent(PageComponent);
  document.body.append(fixture.nativeElement);
  await fixture.whenStable();
  const mute = screen.getByRole('button', { name: 'Mute' });
  const end = screen.getByRole('button', { name: 'End' });
  const rest = async (on: HTMLElement, msecs: number) => {
    fireEvent(on, new PointerEvent('pointerenter', { pointerType: 'mouse' }));
    vi.advanceTimersByTime(msecs);
    await fixture.whenStable();
  };

  await rest(mute, 499);
  expect(screen.queryByText('Mute')).toBeNull();
  await rest(mute, 500);
  expect(screen.getByText('Mute')).toBeTruthy();
  await rest(end, 500);
  expect(screen.queryByText('Mute')).toBeNull();
  expect(screen.getByText('Ends the call for everybody')).toBeTruthy();
  fireEvent.keyDown(end, { key: 'Escape' });
  expect(screen.queryByText('Ends the call for everybody')).toBeNull();
});
