import { expect, it, vi } from 'vitest';
import { DataEventDispatcher } from '#foundation/contract/events';
import type { WindowType } from '#foundation/contract/windows';
import { osIntegrationSettings } from '../contract/os-integration-settings';
import { createTestStore } from '../shared/testing';
import { rememberWindowOpenState } from './remember-windows';

function setUp(store = createTestStore().store) {
  const open = new DataEventDispatcher<ReadonlyMap<WindowType, boolean>>(new Map());
  const publish = vi.fn();
  const windows = {
    onWindowTypeOpenStateChanged: open,
    showPresenceWindow: vi.fn(async () => {}),
    showCcDashboardWindow: vi.fn(async () => {}),
  };
  const end = rememberWindowOpenState({ publishNotification: publish }, windows, store);
  return { store, open, publish, windows, end };
}

it('brings back what was open at the end, without a word about it', async () => {
  const { store } = createTestStore();
  const stored = () => new Promise((resolve) => setTimeout(resolve));
  const start = async () => {
    const session = setUp(store);
    await vi.waitFor(() => expect(session.open.handlerCount()).toBe(2));
    return session;
  };

  const first = await start();
  first.open.trigger(new Map([['CcDashboard', true]]));
  first.open.trigger(new Map([['Presence', true]]));
  await stored();
  first.end();

  const second = await start();
  second.open.trigger(new Map([['Login', true]]));
  second.open.trigger(new Map([['Presence', true]]));
  await stored();
  expect(second.publish).not.toHaveBeenCalled();
  second.open.trigger(new Map());
  await stored();
  second.end();

  const third = await start();
  const shown = [second, third].map(({ windows }) => [
    windows.showPresenceWindow.mock.calls.length,
    windows.showCcDashboardWindow.mock.calls.length,
  ]);
  expect(shown).toEqual([
    [1, 0],
    [0, 0],
  ]);
});

it('offers to open a window every day until it does, or nobody wants to hear of it', async () => {
  const { store, open, publish } = setUp();
  const show = (type: WindowType) => {
    open.trigger(new Map([[type, true]]));
    open.trigger(new Map());
  };
  const offered = (...windows: string[]) =>
    vi.waitFor(() => expect(publish.mock.calls.map(([{ lines }]) => lines[0].key)).toEqual(windows));
  const press = (button: number) => publish.mock.lastCall?.[0].buttons[button].run();

  show('Presence');
  await offered('window.presence.long');
  press(0);
  const presence = store.dataEvent(osIntegrationSettings.presenceWindowSettings);
  await vi.waitFor(() => expect(presence.value).toEqual({ openAtStart: true, alwaysOnTop: false }));

  show('Presence');
  show('CcDashboard');
  await offered('window.presence.long', 'window.ccDashboard');
  press(1);
  const reminder = store.dataEvent(osIntegrationSettings.ccDashboardWinAutostartReminder);
  await vi.waitFor(() => expect(reminder.value).toBe(false));

  show('CcDashboard');
  await reminder.set(true);
  show('CcDashboard');
  await offered('window.presence.long', 'window.ccDashboard', 'window.ccDashboard');
});
