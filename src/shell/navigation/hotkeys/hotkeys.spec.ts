import { fireEvent } from '@testing-library/dom';
import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest';
import { createTestStore } from '#features/settings/shared/testing';
import { PlatformInfo } from '#foundation/contract/client';
import { EventDispatcher } from '#foundation/contract/events';
import type { HotkeyPress } from '#host/contract/windows';
import { acceleratorOf, parseHotkey, toHotkey } from '#ui/frame/contract/hotkey-text';
import type { HotkeyOptions } from '#ui/frame/contract/hotkeys';
import { HotkeyServiceImpl } from './hotkey-service';

describe('a hotkey text', () => {
  it.each([
    ['Alt+Shift+D', ['d'], ['alt', 'shift'], 'Alt+Shift+d'],
    ['alt+shift+d', ['d'], ['alt', 'shift'], 'Alt+Shift+d'],
    ['AltShiftD', ['d'], ['alt', 'shift'], 'Alt+Shift+d'],
    ['Numpad7+CmdOrCtrl', ['numpad7'], ['cmdorctrl'], 'CommandOrControl+num7'],
    ['F19', ['f19'], [], 'f19'],
    ['CmdOrCtrl+Plus', ['plus'], ['cmdorctrl'], 'CommandOrControl+plus'],
  ])('%s is read', (text, keys, modifiers, accelerator) => {
    const hotkey = parseHotkey(text);
    expect(hotkey).toEqual({ keys, modifiers });
    expect(hotkey && acceleratorOf(hotkey)).toBe(accelerator);
  });

  it.each(['', 'Alt+Shift'])('without a key is refused: "%s"', (text) => {
    expect(parseHotkey(text)).toBeUndefined();
  });
});

it.each([
  ['a letter that Alt turns into another character', { key: 'ð', code: 'KeyD', keyCode: 68 }, ['d'], []],
  ['a key of the number pad', { key: '7', code: 'Numpad7', keyCode: 103 }, ['numpad7'], []],
  ['an arrow', { key: 'ArrowUp', code: 'ArrowUp', keyCode: 38 }, ['up'], []],
  ['a modifier', { key: 'Control', code: 'ControlLeft', keyCode: 17 }, [], ['ctrl']],
  ['a key without a name', { key: 'MediaPlay', code: '', keyCode: 250 }, [], []],
])('knows %s', (_, event, keys, modifiers) => {
  expect(toHotkey(event)).toEqual({ keys, modifiers });
});

describe('hotkeys of a window', () => {
  const altD = { key: 'd', code: 'KeyD', keyCode: 68, altKey: true };
  const altE = { key: 'e', code: 'KeyE', keyCode: 69, altKey: true };
  let service: HotkeyServiceImpl;
  let now = 0;
  const everywhere = new Set<string>();
  const onHotkey = new EventDispatcher<HotkeyPress>();
  const registered = new Map<string, unknown>();

  beforeEach(() => {
    now = 10_000;
    const { store } = createTestStore();
    const windows = {
      onHotkey,
      registerHotkey: async (id: string, press: unknown) => void registered.set(id, press),
      unregisterHotkey: async (id: string) => void registered.delete(id),
    };
    const clock = { now: () => now, after: () => () => {} };
    const global = {
      register: async (accelerator: string) => void everywhere.add(accelerator),
      unregister: async (accelerator: string) => void everywhere.delete(accelerator),
      onPressed: new EventDispatcher<string>(),
    };
    service = new HotkeyServiceImpl({ clock, store, windows: windows as never, global });
  });
  afterEach(() => service.destroy());

  const actionFor = (hotkey: string, options?: HotkeyOptions) => {
    const action = vi.fn();
    return { action, remove: service.register(hotkey, action, options) };
  };

  it('run once, also for somebody who types, until they are removed', () => {
    const { action, remove } = actionFor('D+Alt');
    const field = document.body.appendChild(document.createElement('input'));
    const typed = vi.fn();
    field.addEventListener('keydown', typed);
    fireEvent.keyDown(field, altD);
    fireEvent.keyDown(field, { ...altD, altKey: false });
    fireEvent.keyDown(field, { ...altD, shiftKey: true });
    expect(action).toHaveBeenCalledTimes(1);
    expect(typed).toHaveBeenCalledTimes(2);
    expect(service.isRegistered({ keys: ['d'], modifiers: ['alt'] })).toBe(true);

    remove();
    now += 1000;
    fireEvent.keyDown(field, altD);
    expect(action).toHaveBeenCalledTimes(1);
    expect(service.isRegistered({ keys: ['d'], modifiers: ['alt'] })).toBe(false);
  });

  it('take a sign as it is written, also where that needs Shift', () => {
    const plus = actionFor('Ctrl+Plus');
    const one = actionFor('Ctrl+1', { ignoreGraceTime: true });
    const pressed = { ctrlKey: true, shiftKey: true };
    fireEvent.keyDown(document.body, { ...pressed, key: '+', code: 'Equal', keyCode: 187 });
    fireEvent.keyDown(document.body, { ...pressed, key: '!', code: 'Digit1', keyCode: 49 });
    expect(plus.action).toHaveBeenCalledTimes(1);
    expect(one.action).not.toHaveBeenCalled();
  });

  it('take a sign that a Mac writes only with Option', () => {
    const mac = vi.spyOn(PlatformInfo, 'isMac').mockReturnValue(true);
    const back = actionFor('CmdOrCtrl+[');
    const press = { metaKey: true, altKey: true, code: 'Digit5', keyCode: 53 };
    fireEvent.keyDown(document.body, { ...press, key: '5' });
    expect(back.action).not.toHaveBeenCalled();
    fireEvent.keyDown(document.body, { ...press, key: '[' });
    expect(back.action).toHaveBeenCalledOnce();
    mac.mockRestore();
  });

  it('lead nowhere behind an open question, which keys of all programs pass', () => {
    const keys = [
      actionFor('Ctrl+K'),
      actionFor('F9', { global: true }),
      actionFor('F8', { inQuestions: true }),
    ];
    document.body.innerHTML = '<p role="alertdialog"></p>';
    const reached = [{ key: 'k', ctrlKey: true }, { key: 'F9' }, { key: 'F8' }].filter((key) =>
      fireEvent.keyDown(document.body, key),
    );
    document.body.replaceChildren();
    for (const { remove } of keys) remove();
    // Nor do they reach the browser.
    expect(reached).toEqual([]);
    expect(keys.map(({ action }) => action.mock.calls.length)).toEqual([0, 1, 1]);
  });

  it('know digits where Shift makes signs of them, and never take a part for the whole', () => {
    const seven = actionFor('Alt+Shift+7');
    const unknown = actionFor('Hyper+D');
    fireEvent.keyDown(document.body, { altKey: true, shiftKey: true, key: '/', code: 'Digit7', keyCode: 55 });
    fireEvent.keyDown(document.body, { ...altD, altKey: false });
    expect([seven, unknown].map(({ action }) => action.mock.calls.length)).toEqual([1, 0]);
  });

  it('run one of two actions at a press, while other keys work at once', () => {
    const first = actionFor('Alt+D');
    const second = actionFor('Alt+D');
    const other = actionFor('Alt+E');
    const steps = actionFor('Alt+F', { ignoreGraceTime: true });
    fireEvent.keyDown(document.body, altD);
    fireEvent.keyDown(document.body, altE);
    fireEvent.keyDown(document.body, { key: 'f', altKey: true });
    fireEvent.keyDown(document.body, { key: 'f', altKey: true });
    now += 499;
    fireEvent.keyDown(document.body, altD);
    const runs = () => [first, second, other, steps].map(({ action }) => action.mock.calls.length);
    expect(runs()).toEqual([1, 0, 1, 2]);
    now += 1;
    fireEvent.keyDown(document.body, altD);
    expect(runs()).toEqual([2, 0, 1, 2]);
  });

  it('are caught by the host once it knows what the keyboard sends', async () => {
    const { action, remove } = actionFor('Alt+D');
    fireEvent.keyDown(document.body, altD);
    await vi.waitFor(() => expect(registered.size).toBe(1));
    const [[id, press] = ['']] = registered;
    expect(press).toMatchObject({ key: 'd', altKey: true, ctrlKey: false });
    now += 1000;
    onHotkey.trigger({ hotkey: id });
    expect(action).toHaveBeenCalledTimes(2);
    remove();
    expect(registered.size).toBe(0);
  });

  it('work outside the window only as long as somebody wants that', () => {
    actionFor('Alt+D');
    const global = [actionFor('Alt+D', { global: true }), actionFor('Alt+D', { global: true })];
    const left = global.map(({ remove }) => {
      remove();
      return everywhere.size;
    });
    expect(left).toEqual([1, 0]);
  });
});
