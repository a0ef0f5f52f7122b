import { Component, inject, signal } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { fireEvent, screen } from '@testing-library/dom';
import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest';
import { appTypeOf, openTestWindow } from '#shell/layout/testing';
import { AppRef } from '../contract/layout';
import type { PopupSettings } from '../contract/popup';
import { dropdownApp, openDropdown } from './dropdown';
import { PopupAnchorDirective } from './popup-anchor';

@Component({ template: '<p role="note">{{ app.appId }}</p>' })
class CardApp {
  protected readonly app = inject(AppRef);
}
const card = appTypeOf(CardApp);

@Component({
  imports: [PopupAnchorDirective],
  template: `<button type="button" [clickPopup]="click()" [hoverPopup]="hover()" [keyPopup]="key()">Number</button>`,
})
class NumbersApp {
  readonly click = signal<PopupSettings | undefined>(undefined);
  readonly hover = signal<PopupSettings | undefined>(undefined);
  readonly key = signal<PopupSettings | undefined>(undefined);
}

// Angular renders in the next frame, which stays real.
beforeEach(() => void vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] }));
afterEach(() => {
  TestBed.resetTestingModule();
  vi.useRealTimers();
});

async function setUp() {
  const { open, registry, settle } = await openTestWindow();
  registry.addAppType(card, dropdownApp);
  const app = await open<void, NumbersApp>(NumbersApp);
  const button = screen.getByRole('button', { name: 'Number' });
  const act = async (event: Event) => {
    button.dispatchEvent(event);
    await vi.advanceTimersByTimeAsync(0);
    await settle();
    return screen.queryByRole('note')?.textContent;
  };
  const click = () => act(new MouseEvent('click', { bubbles: true, cancelable: true }));
  return { act, app, button, click, settle };
}

describe('a declared popup', () => {
  it('opens on its element, says so, and is gone when it is no longer declared', async () => {
    const { app, button, click, settle } = await setUp();
    const isOpen = () => button.getAttribute('aria-expanded');
    expect([await click(), isOpen()]).toEqual([undefined, null]);

    app.instance.click.set({ info: () => ({ type: card, subId: 'card' }) });
    await settle();
    expect([await click(), isOpen()]).toEqual(['NumbersApp-card', 'true']);
    // While it is open, another one takes its place: the next click still closes the first.
    app.instance.click.set({ info: () => ({ type: card, subId: 'alone', standalone: true }) });
    await settle();
    expect([await click(), isOpen()]).toEqual([undefined, 'false']);
    expect(await click()).toBe('alone');
    await click();

    app.instance.click.set(undefined);
    await settle();
    expect(await click()).toBeUndefined();
  });

  it('opens with the keys that it names', async () => {
    const { act, app, settle } = await setUp();
    const release = (key: string) => act(new KeyboardEvent('keyup', { key, bubbles: true }));
    app.instance.key.set({ info: () => ({ type: card, subId: 'card' }), openKeys: ['Enter'] });
    await settle();
    expect(await release('a')).toBeUndefined();
    expect(await release('Enter')).toBe('NumbersApp-card');
  });
});

describe('a dropdown', () => {
  const options = [
    { value: 1, label: 'Head office' },
    { value: 2, label: 'Warehouse', disabled: true },
    { value: 3, label: 'Support', subLabel: '200' },
  ];

  async function withDropdown(noSelectionText?: string) {
    const { app, button, settle } = await setUp();
    const open = () =>
      openDropdown(app, button, { name: 'Line', options, selectedOption: 3, noSelectionText });
    const answer = open();
    await screen.findByRole('listbox', { name: 'Line' });
    await settle();
    const choose = (name: RegExp) => fireEvent.click(screen.getByRole('option', { name }));
    return { answer, choose, open };
  }

  it('answers with what was chosen, where the keyboard was', async () => {
    const { answer, choose } = await withDropdown();
    expect(screen.getByRole('option', { selected: true }).textContent).toContain('Support');
    choose(/Warehouse/);
    choose(/Head office/);
    expect(await answer).toEqual({ value: 1 });
    expect([screen.queryByRole('listbox'), document.activeElement?.textContent]).toEqual([null, 'Number']);
  });

  it('can be told that nothing is wanted', async () => {
    const { answer, choose } = await withDropdown('No line');
    choose(/No line/);
    expect(await answer).toEqual({ value: undefined });
  });

  it('closes with a second click on its button, without an answer', async () => {
    const { answer, open } = await withDropdown();
    await open();
    expect(await answer).toBeUndefined();
  });
});
