import { Component } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { fireEvent, screen } from '@testing-library/dom';
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { englishTexts } from './testing';
import { ToastComponent } from './toast';

const closed = vi.fn();

@Component({
  imports: [ToastComponent],
  template: `<ui-toast heading="Saved" [expiresAfterMs]="5000" (closed)="closed()" />`,
})
class PageComponent {
  protected readonly closed = closed;
}

beforeEach(() => void vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] }));
afterEach(() => {
  TestBed.resetTestingModule();
  vi.useRealTimers();
});

it('goes by itself, but never while somebody reads it', async () => {
  TestBed.configureTestingModule({ providers: [englishTexts] });
  const fixture = TestBed.createComponent(PageComponent);
  document.body.append(fixture.nativeElement);
  await fixture.whenStable();

  vi.advanceTimersByTime(4000);
  fireEvent.pointerEnter(screen.getByRole('status'));
  vi.advanceTimersByTime(60_000);
  expect(closed).not.toHaveBeenCalled();
  fireEvent.pointerLeave(screen.getByRole('status'));
  vi.advanceTimersByTime(4999);
  expect(closed).not.toHaveBeenCalled();
  vi.advanceTimersByTime(1);
  expect(closed).toHaveBeenCalledOnce();
});
