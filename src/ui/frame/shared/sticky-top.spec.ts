import { Component, inject, signal } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { fireEvent, screen } from '@testing-library/dom';
import { afterEach, expect, it } from 'vitest';
import { openTestWindow } from '#shell/layout/testing';
import { AppRef } from '../contract/layout';
import { StickyTopDirective } from './sticky-top';

@Component({
  imports: [StickyTopDirective],
  template: `
    <ng-template sticky-top sticky-top-showAppTitle [sticky-top-height]="height()">
      <button type="button">Export</button>
    </ng-template>
    <p>Calls</p>
  `,
})
class CallsApp {
  readonly height = signal(50);

  constructor() {
    const app = inject(AppRef);
    app.setTitle('History');
    app.setTitleFunctions({ supportsSearch: true });
  }
}

afterEach(() => TestBed.resetTestingModule());

it('stands above the app with its name, its search and what it puts there', async () => {
  const { open, settle } = await openTestWindow();
  const app = await open<void, CallsApp>(CallsApp);
  expect(screen.getByRole('heading').textContent?.trim()).toBe('History');
  expect(screen.getByRole('button', { name: 'Export' })).toBeTruthy();
  expect(app.layoutInfo().stickyTopHeight).toBe(50);
  expect(app.stickyTop()?.stickyHeightByLayoutType()).toEqual({ Large: 50, Medium: 50, Small: 50 });

  app.instance.height.set(60);
  await settle();
  expect(app.layoutInfo().stickyTopHeight).toBe(60);

  app.focus(true);
  await settle();
  const field = screen.getByRole('searchbox');
  expect(document.activeElement).toBe(field);
  fireEvent.input(field, { target: { value: 'anna' } });
  expect(app.searchTerm()).toBe('anna');
});
