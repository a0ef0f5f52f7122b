import { Component } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { fireEvent, screen } from '@testing-library/dom';
import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest';
import type { AnchoredPopup } from '#ui/frame/contract/layout';
import { appTypeOf, openTestWindow } from '../testing';

@Component({ template: '<button>Call</button><input aria-label="Number" />' })
class PhoneApp {}

@Component({ template: '<p role="note">Card</p>' })
class CardApp {}
const card = appTypeOf<void, CardApp>(CardApp);

// Angular renders in the next frame, which stays real.
beforeEach(
  () =>
    void vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout', 'setInterval', 'clearInterval', 'Date'] }),
);
afterEach(() => {
  TestBed.resetTestingModule();
  vi.useRealTimers();
});

async function setUp(popup: Partial<AnchoredPopup>, windowWidth = 1200) {
  vi.stubGlobal('innerWidth', windowWidth);
  const { layout, open, registry, settle } = await openTestWindow();
  vi.unstubAllGlobals();
  registry.addAppType(card);
  await open(PhoneApp);
  const button = screen.getByRole('button', { name: 'Call' });
  const trigger = layout.openPopupOn(button, { info: () => ({ type: card }), ...popup });

  const act = async (event: Event | undefined, waitMs = 0) => {
    if (event) button.dispatchEvent(event);
    await vi.advanceTimersByTimeAsync(waitMs);
    await settle();
    return screen.queryAllByRole('note').length > 0;
  };
  const click = () => act(new MouseEvent('click', { bubbles: true, cancelable: true }));
  const hover = (waitMs: number) => act(new PointerEvent('pointerenter', { pointerType: 'mouse' }), waitMs);
  return { act, button, click, hover, layout, trigger };
}

describe('a popup of a button', () => {
  it('opens and closes with clicks, and tells its owner', async () => {
    const [onCreate, onClose] = [vi.fn(), vi.fn()];
    const { click, layout } = await setUp({ openOnClick: true, onCreate, onClose });
    expect(await click()).toBe(true);
    expect(layout.getAppRefsByType(card)[0]?.associateOf).toBe('PhoneApp');
    expect(await click()).toBe(false);
    expect([onCreate.mock.calls.length, onClose.mock.calls.length]).toEqual([1, 1]);
    expect(await click()).toBe(true);
  });

  it('that the mouse opened stays when it is clicked at once, and closes with a later click', async () => {
    const { act, click, hover } = await setUp({
      openOnHover: true,
      openOnClick: true,
      hoverOpenTimeout: 300,
    });
    expect(await hover(299)).toBe(false);
    expect(await act(undefined, 1)).toBe(true);
    expect(await click()).toBe(true);
    // The mouse is elsewhere, but the click has asked for it.
    expect(await act(undefined, 2000)).toBe(true);
    expect(await click()).toBe(false);
  });

  it('that the mouse opened closes when the mouse has left', async () => {
    const { act, hover } = await setUp({ openOnHover: true, hoverOpenTimeout: 0 });
    expect(await hover(10)).toBe(true);
    expect(await act(undefined, 500)).toBe(false);
  });

  it.each([
    ['a right click without click opening', {}, 1200, 'contextmenu', true],
    ['a click without click opening', {}, 1200, 'click', false],
    ['a click on a hover popup in a wide window', { openOnHover: true }, 1200, 'click', false],
    ['a tap on a hover popup in a small window', { openOnHover: true }, 400, 'click', true],
  ])('opens by %s: %o', async (_, popup, windowWidth, event, opens) => {
    const { act } = await setUp(popup, windowWidth);
    expect(await act(new MouseEvent(event, { bubbles: true, cancelable: true }))).toBe(opens);
  });

  it('stays when a click had something better to do', async () => {
    const doubleClickAction = vi.fn(() => true);
    const { click } = await setUp({ openOnClick: true, doubleClickAction });
    await click();
    expect(doubleClickAction).not.toHaveBeenCalled();
    expect(await click()).toBe(true);
    expect(doubleClickAction).toHaveBeenCalledOnce();
  });

  it('opens and closes by its keys', async () => {
    const { act } = await setUp({ openKeys: ['enter'], closeKeysInAnchor: ['Escape'] });
    const press = (key: string) => act(new KeyboardEvent('keyup', { key, bubbles: true }));
    expect(await press('a')).toBe(false);
    expect(await press('Enter')).toBe(true);
    expect(await press('Enter')).toBe(true);
    expect(await press('Escape')).toBe(false);
  });

  it('can be opened by code, but no more by the user once it is unregistered', async () => {
    const { act, click, trigger } = await setUp({ openOnClick: true });
    trigger.unregister();
    expect(await click()).toBe(false);
    void trigger.trigger();
    expect(await act(undefined)).toBe(true);
  });
});

describe('popups', () => {
  it.each<[string, (layout: Awaited<ReturnType<typeof setUp>>['layout']) => void, readonly string[]]>([
    ['a click elsewhere', () => fireEvent.click(screen.getByLabelText('Number')), ['titled']],
    ['their owner', (layout) => layout.remove('PhoneApp'), ['titled']],
    [
      'Escape, the last one first',
      () => fireEvent.keyUp(document.body, { key: 'Escape' }),
      ['titled', 'PhoneApp-first'],
    ],
  ])('are closed by %s', async (_, close, left) => {
    const { act, layout } = await setUp({});
    const app = layout.getAppRef('PhoneApp')!;
    const titled = await layout.openPopup(undefined, 'titled', card);
    titled?.setTitle('A window of its own');
    const first = await app.openAssociatePopup(undefined, 'first', card);
    await first?.openAssociatePopup(undefined, 'second', card);
    await act(undefined);
    expect(screen.getAllByRole('note')).toHaveLength(3);
    close(layout);
    await act(undefined);
    const open = layout.getAllAppRefs('Popup').map(({ appId }) => appId);
    expect(open).toEqual(left);
  });

  it('stay while others are used that were opened from them, as with menus in menus', async () => {
    const { act, layout } = await setUp({});
    const ids = () => layout.getAllAppRefs('Popup').map(({ appId }) => appId);
    const app = layout.getAppRef('PhoneApp')!;
    app.setMenuInfo(card);
    const menu = (await layout.openMenu('PhoneApp', undefined))!;
    menu.setMenuInfo(card);
    await layout.openMenu(menu.appId, undefined);
    await layout.openApp('PopupImportant', 'call', card);
    await act(undefined);
    fireEvent.click(screen.getAllByRole('note').at(-1)!);
    expect(ids()).toEqual(['PhoneApp-menu', 'PhoneApp-menu-menu']);
    fireEvent.click(menu.elementRef.nativeElement);
    expect(ids()).toEqual(['PhoneApp-menu']);
    await app.openAssociatePopup(undefined, 'other', card);
    expect(ids()).toEqual(['PhoneApp-other']);
  });

  it('stay with what is not saved', async () => {
    const { act, layout } = await setUp({});
    const popup = await layout.openPopup(undefined, 'form', card);
    popup?.closeProhibited.set(true);
    const tryAll = async () => {
      fireEvent.keyUp(document.body, { key: 'Escape' });
      fireEvent.click(screen.getByLabelText('Number'));
      return act(undefined);
    };
    expect([await tryAll(), layout.unsavedApps()]).toEqual([true, [popup]]);
    popup?.closeProhibited.set(false);
    expect([await tryAll(), layout.unsavedApps()]).toEqual([false, []]);
  });

  it.each(['preventDefault', 'stopPropagation'] as const)(
    'stay open while a list inside them takes Escape by %s',
    async (way) => {
      const { act, layout } = await setUp({});
      await layout.openPopup(undefined, 'card', card);
      document.body.addEventListener('keydown', (event) => event[way](), { once: true });
      for (const stillOpen of [true, false]) {
        fireEvent.keyDown(document.body, { key: 'Escape' });
        fireEvent.keyUp(document.body, { key: 'Escape' });
        expect(await act(undefined)).toBe(stillOpen);
      }
    },
  );
});

it('a menu opens once, keeps what was chosen in it, and tells its button', async () => {
  const { act, layout } = await setUp({});
  const app = layout.getAppRef('PhoneApp')!;
  const filter = appTypeOf<{ filtered: boolean }, CardApp>(CardApp);
  expect(await layout.openMenu('PhoneApp', undefined)).toBeUndefined();
  app.setMenuInfo(filter, { filtered: false });
  const menu = app.menuInfo()!;
  const open = await layout.openMenu('PhoneApp', undefined);
  expect(await layout.openMenu('PhoneApp', undefined)).toBe(open);
  expect([open?.appId, menu.menuActive(), menu.menuFilterActive()]).toEqual(['PhoneApp-menu', true, false]);

  open?.appSettings.set({ filtered: true });
  menu.toggle(undefined);
  expect([await act(undefined), menu.menuActive(), menu.menuFilterActive()]).toEqual([false, false, true]);
});

it('a popup grows with what its user does, however late, but never by itself', async () => {
  const { act, click, layout } = await setUp({ openOnClick: true });
  await click();
  const element = layout.getAppRefsByType(card)[0]?.elementRef.nativeElement as HTMLElement;
  const growTo = async (height: number) => {
    vi.spyOn(element, 'offsetHeight', 'get').mockReturnValue(height);
    const before = layout.popups.moved();
    await act(undefined, 1000);
    return layout.popups.moved() > before;
  };
  expect(await growTo(100)).toBe(true);
  await act(undefined, 6000);
  expect(await growTo(200)).toBe(false);
  fireEvent.input(element);
  expect(await growTo(300)).toBe(true);
});
