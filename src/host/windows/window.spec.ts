import { mkdtempSync, readdirSync, rmSync, statSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest';
import { DataEventDispatcher } from '#foundation/contract/events';
import type { WindowType } from '#foundation/contract/windows';
import { CallWindow, showCallWithoutWindow } from './call-window';
import { mergePalettes, windowColorsToSet } from './colors';
import { FocusTracker } from './focus';
import { Hotkeys } from './hotkeys';
import { getNativeWindowHandle } from './native-diagnostics';
import { ScreenLock } from './screen-lock';
import { SizeRequests } from './size-requests';
import { SnapshotFiles } from './snapshot-files';
import { createTestWindow } from './testing';
import { WindowTitles } from './titles';
import { WindowList } from './window-list';

beforeEach(() => void vi.useFakeTimers());
afterEach(() => void vi.useRealTimers());

describe('a window', () => {
  it.each([
    [1, 1.25, [500, 375], [500, 600]],
    [1, 0.8, [400, 300], [450, 600]],
    [1.5, 1, [400, 300], [675, 600]],
  ])('grows with its letters: %d to %d', (before, after, minimum, size) => {
    const { window, native } = createTestWindow('Tq');
    native.minimum = [400, 300];
    native.bounds = { x: 0, y: 0, width: 450, height: 600 };
    window.applyZoom(before);
    if (before > 1) native.setSize(675, 600);
    window.applyZoom(after);
    expect(native.getMinimumSize()).toEqual(minimum);
    expect(native.getSize()).toEqual(size);
  });

  it('gets the title that its page chose while it was hidden', () => {
    const { window, native } = createTestWindow('Call');
    const titles = new WindowTitles('Linnet', 'win32');
    native.visible = false;
    titles.updateWindowTitle(window, undefined, 'Anna');
    expect(native.calls).toEqual([]);
    native.visible = true;
    titles.show(window);
    titles.updateWindowTitle(window, 'Phone', '');
    expect(native.calls).toEqual(['setTitle Linnet - Anna', 'setTitle Phone - Telephony']);
  });

  it('moves to whole pixels, and not any more once it is to close', () => {
    const { window, native } = createTestWindow('Tq');
    window.setBounds({ x: 10.7, y: 20.2 });
    window.close();
    window.setBounds({ x: 1, y: 1 });
    expect(native.calls).toEqual(['setPosition 10 20']);
  });

  it.each([
    ['linux', { x: 40, y: 30, width: 800, height: 600 }],
    ['darwin', { x: 0, y: 0, width: 1600, height: 1000 }],
  ])(
    'gets its former size back as it is dragged out of the whole screen, not on a Mac: %s',
    (platform, expected) => {
      const { window, native } = createTestWindow('Tq', { platform });
      native.bounds = { x: 0, y: 0, width: 1600, height: 1000 };
      native.maximized = true;
      window.beginDrag();
      window.drag({ x: 20, y: 10 });
      // The system still tells the large one for a moment.
      native.bounds = { x: 0, y: 0, width: 1600, height: 1000 };
      window.drag({ x: 40.5, y: 30 });
      expect(native.bounds).toEqual(expected);
      window.beginDrag();
      window.drag({ x: 50, y: 30 });
      expect(native.calls.at(-1)).toBe('setPosition 50 30');
    },
  );

  it('keeps the focus away from a visible notification on Windows until it is hidden', () => {
    const { window, native } = createTestWindow('Notification', { platform: 'win32' });
    window.focusable = false;
    expect(native.calls).toEqual(['setSkipTaskbar true']);
    window.hide();
    expect(native.calls).toEqual(['setSkipTaskbar true', 'hide', 'setFocusable false']);
    window.closed();
  });

  it('comes up without the focus, and may have it later', () => {
    const { window, native } = createTestWindow('Notification', { platform: 'win32' });
    native.visible = false;
    window.showInactiveOnTop('screen-saver');
    expect(native.calls).toEqual([
      'setFocusable false',
      'setAlwaysOnTop true screen-saver',
      'showInactive',
      'moveTop',
      'setFocusable true',
    ]);
  });

  it('takes its own colours first, each by itself', () => {
    const own = { light: {}, dark: { windowBackground: '#111111' } };
    const base = { light: {}, dark: { windowBackground: '#222222', windowSymbolForeground: '#ffffff' } };
    const colors = mergePalettes(true, own, undefined, base);
    expect(colors).toMatchObject({ windowBackground: '#111111', windowSymbolForeground: '#ffffff' });

    const frame = {
      transparent: false,
      windowBackgroundTransparent: false,
      hideTitleBar: true,
      titlebarOverlay: true,
    };
    expect(windowColorsToSet(colors, frame, 'darwin')).toEqual({
      backgroundColor: '#111111',
      titlebarOverlaySupported: false,
    });
    expect(windowColorsToSet(colors, frame, 'win32').titlebarOverlay?.symbolColor).toBe('#ffffff');
  });
});

describe('a page that sizes its window', () => {
  const displays = () =>
    [
      { bounds: area(0, 0, 1600, 1000), workArea: area(0, 0, 1600, 1000) },
    ] as const satisfies readonly object[];
  const area = (x: number, y: number, width: number, height: number) => ({ x, y, width, height });
  const notification = () => {
    const made = createTestWindow('Notification', { positioning: 'TopRight' });
    made.native.visible = false;
    return { ...made, requests: new SizeRequests(displays) };
  };

  it('shows it once, hides it by no size, and shows it again', () => {
    const { window, native, requests } = notification();
    requests.request(window, 380, 90, false);
    requests.request(window, 380, 90, false);
    expect(native.bounds).toEqual(area(1220, 40, 380, 90));
    expect(native.calls.filter((call) => call === 'setBounds' || call === 'showInactive')).toHaveLength(2);

    requests.request(window, 0, 0, false);
    expect(native.visible).toBe(false);
    requests.request(window, 380, 90, false);
    expect(native.visible).toBe(true);
    expect(native.calls).not.toContain('focus');
  });

  it('leaves it where the user has put it', () => {
    const { window, native, requests } = notification();
    requests.moved(window, { x: 50, y: 60 });
    requests.request(window, 380, 200, false);
    expect(native.bounds).toEqual(area(50, 60, 380, 200));
  });
});

describe('a locked screen', () => {
  it('holds changes back and makes them good in order, a second after it is unlocked', () => {
    const done: string[] = [];
    const lock = new ScreenLock(() => done.push('mouse'));
    const run = (kind: 'size' | 'focusable' | 'focus', key: number, name = `${kind} ${key}`) =>
      lock.run(kind, key, () => done.push(name));

    lock.lock();
    run('focus', 1);
    run('focus', 2);
    run('focus', 1);
    run('focusable', 1);
    run('size', 1, 'too small');
    run('size', 1);
    run('size', 3);
    lock.forget(3);

    lock.unlock();
    vi.advanceTimersByTime(900);
    lock.lock(); // once more, within the second
    vi.advanceTimersByTime(5000);
    expect(done).toEqual([]);

    lock.unlock();
    vi.advanceTimersByTime(1000);
    expect(done).toEqual(['size 1', 'mouse', 'focusable 1', 'focus 2', 'focus 1']);
    run('size', 4);
    expect(done.at(-1)).toBe('size 4');
  });
});

describe('the call window in full screen', () => {
  const fullscreen = () => {
    const made = createTestWindow('Call');
    made.native.fullscreen = true;
    return { ...made, calls: new CallWindow(() => made.window) };
  };

  it('hides when it has left full screen, or when that takes too long', () => {
    const { native, calls } = fullscreen();
    calls.hideCallWindow();
    expect(native.visible).toBe(true);
    native.fullscreen = false;
    native.emit('leave-full-screen');
    expect(native.visible).toBe(false);

    const slow = fullscreen();
    slow.calls.hideCallWindow();
    vi.advanceTimersByTime(5000);
    expect(slow.native.visible).toBe(false);
  });

  it('stays when it is wanted again in the meantime', () => {
    const { native, calls } = fullscreen();
    calls.hideCallWindow();
    calls.showCallWindow(true);
    native.emit('leave-full-screen');
    vi.advanceTimersByTime(5000);
    expect(native.visible).toBe(true);
  });

  it('opens by itself without taking the keyboard from another program', () => {
    const { window, native } = createTestWindow('Call');
    const calls = new CallWindow(
      () => window,
      () => false,
    );
    native.visible = false;
    calls.showCallWindow(false);
    expect([native.visible, native.calls.includes('focus')]).toEqual([true, false]);
    calls.showCallWindow(true);
    expect(native.calls).toContain('focus');
  });

  it('keeps its size while it is in sight', () => {
    const { window, native } = createTestWindow('Call');
    const calls = new CallWindow(() => window);
    native.maximized = true;
    calls.showCallWindow(true);
    expect(native.maximized).toBe(true);
    native.visible = false;
    calls.showCallWindow(true);
    expect(native.getSize()).toEqual([880, 1024]);
  });

  it('appears when the last window closes during a call, and not while others only change places or the call has a card', async () => {
    const inCall = new DataEventDispatcher(true);
    const allHidden = new DataEventDispatcher(false);
    const show = vi.fn();
    const card = (isShown: boolean) => new Map<WindowType, boolean>([['Notification', isShown]]);
    const open = new DataEventDispatcher<ReadonlyMap<WindowType, boolean>>(card(false));
    showCallWithoutWindow(inCall, allHidden, open, show);
    for (const [event, value] of [
      [allHidden, true],
      [allHidden, false],
      [allHidden, true],
      [inCall, false],
    ] as const) {
      event.trigger(value);
      await vi.advanceTimersByTimeAsync(100);
    }
    await vi.advanceTimersByTimeAsync(10_000);
    open.trigger(card(true));
    inCall.trigger(true);
    await vi.advanceTimersByTimeAsync(10_000);
    expect(show).not.toHaveBeenCalled();
    open.trigger(card(false));
    await vi.advanceTimersByTimeAsync(10_000);
    expect(show).toHaveBeenCalledOnce();
  });
});

describe('a hotkey of a window', () => {
  const press = (key: string, more = {}) => {
    const preventDefault = vi.fn();
    const input = { type: 'keyDown', key, alt: false, control: true, shift: false, meta: false, ...more };
    return { input, event: { preventDefault }, preventDefault };
  };

  it('is kept from the page with exactly its modifiers, until it is given back', () => {
    const { window, native } = createTestWindow('Tq');
    const pageEnds: (() => void)[] = [];
    const hotkeys = new Hotkeys((_, ended) => pageEnds.push(ended));
    const pressed: string[] = [];
    hotkeys.onHotkey(window).on(({ hotkey }) => pressed.push(hotkey));
    const type = (key: string, more = {}) => {
      const { input, event, preventDefault } = press(key, more);
      native.webContents.emit('before-input-event', event, input);
      return preventDefault.mock.calls.length > 0;
    };

    hotkeys.registerHotkey(window, 'search', { key: 'k', ctrlKey: true });
    hotkeys.registerHotkey(window, 'search', { key: 'k', ctrlKey: true });
    expect([type('k'), type('k', { shift: true }), type('j')]).toEqual([true, false, false]);
    expect(pressed).toEqual(['search']);

    hotkeys.unregisterHotkey(window, 'search');
    expect(type('k')).toBe(false);

    hotkeys.registerHotkey(window, 'search', { key: 'k', ctrlKey: true });
    for (const ended of pageEnds) ended(); // it loads anew, and may want other keys
    expect(type('k')).toBe(false);
  });
});

it('knows that the page of somebody else has the focus', () => {
  const list = new WindowList();
  const [tq, outside] = (['Tq', 'GenericChromeWindow'] as const).map((type) => createTestWindow(type).window);
  for (const window of [tq!, outside!]) list.add(window);
  const focus = new FocusTracker(list);
  for (const window of [tq!, outside!]) focus.setLastFocusedWindow(window);
  expect(focus.focusedWindow).toBe(outside);
});

it('knows who has the focus, and forgets the Api window', () => {
  const list = new WindowList();
  const [api, tq, call] = (['Api', 'Tq', 'Call'] as const).map((type) => createTestWindow(type).window);
  for (const window of [api!, tq!, call!]) list.add(window);
  const focus = new FocusTracker(list);
  const inFront: unknown[] = [];
  focus.focusedWindowType.on((type) => inFront.push(type));

  focus.setLastFocusedWindow(tq!);
  vi.advanceTimersByTime(10);
  focus.lost(tq!);
  focus.setLastFocusedWindow(call!);
  focus.setLastFocusedWindow(api!);
  expect(focus.focusedWindow).toBe(call);
  expect(focus.lastFocusedTqWindowId).toBe(tq!.windowId);
  expect(tq!.lastFocusTimestamp).toBe(Date.now());

  focus.lost(call!);
  expect(focus.appFocused.value).toBe(false);
  expect(focus.focusedWindow).toBe(call);
  vi.runAllTimers();
  // No other program was there between the two.
  expect(inFront).toEqual(['Tq', 'Call', undefined]);

  focus.hidden(tq!);
  expect(focus.lastFocusedWindowId).toBe(call!.windowId);
  focus.hidden(call!);
  expect(focus.lastFocusedWindowId).toBeUndefined();
});

it('keeps the two newest heap snapshots of a window, for the user alone', async () => {
  const folder = mkdtempSync(join(tmpdir(), 'snapshots-'));
  const files = new SnapshotFiles(folder);
  const write = async (file: string) => writeFileSync(file, 'secret');
  for (const now of [1, 2, 3]) await files.add('Tq', write, now);
  await files.add('Call', write, 1);
  expect(readdirSync(folder)).toEqual(['Call-1.heapsnapshot', 'Tq-2.heapsnapshot', 'Tq-3.heapsnapshot']);
  expect(statSync(join(folder, 'Tq-3.heapsnapshot')).mode & 0o777).toBe(0o600);
  rmSync(folder, { recursive: true });
});

it.each([
  [[1, 0, 0, 0, 0, 0, 0, 0], '1'],
  [[0, 1, 0, 0], '256'],
  [[1, 2], '0102'],
  [[], undefined],
])('has the handle %j, which other programs write as %s', (bytes, text) => {
  expect(getNativeWindowHandle({ getNativeWindowHandle: () => Buffer.from(bytes) })).toBe(text);
});
