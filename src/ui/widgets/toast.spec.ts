import { Component, signal } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { fireEvent, screen } from '@testing-library/dom';
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { englishTexts } from './testing';
import { ToastComponent } from './toast';

const expired = vi.fn();

@Component({
  imports: [ToastComponent],
  template: `<ui-toast heading="Saved" [expiresAfterMs]="5000" [subject]="saved()" (expired)="expired()" />`,
})
class PageComponent {
  readonly saved = signal(1);
  protected readonly expired = expired;
}

beforeEach(() => void vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] }));
afterEach(() => {
  TestBed.resetTestingModule();
  vi.useRealTimers();
});

it('goes by itself, but never while somebody reads it, nobody can see it or there is news', async () => {
  TestBed.configureTestingModule({ providers: [englishTexts] });
  const fixture = TestBed.createComponent(PageComponent);
  document.body.append(fixture.nativeElement);
  await fixture.whenStable();

  const wait = (msecs: number) => {
    TestBed.tick();
    vi.advanceTimersByTime(msecs);
    return expired.mock.calls.length;
  };
  expect(wait(4000)).toBe(0);
  fixture.componentInstance.saved.set(2);
  expect(wait(4000)).toBe(0);
  TestBed.tick();
  const fades = () => screen.getByRole('status').classList.contains('expires-soon');
  expect(fades()).toBe(true);
  fireEvent.pointerEnter(screen.getByRole('status'));
  expect(wait(60_000)).toBe(0);
  expect(fades()).toBe(false);
  fireEvent.pointerLeave(screen.getByRole('status'));
  const hidden = vi.spyOn(document, 'hidden', 'get').mockReturnValue(true);
  fireEvent(document, new Event('visibilitychange'));
  expect(wait(60_000)).toBe(0);
  hidden.mockRestore();
  fireEvent(document, new Event('visibilitychange'));
  expect(wait(4999)).toBe(0);
  expect(wait(1)).toBe(1);
});
