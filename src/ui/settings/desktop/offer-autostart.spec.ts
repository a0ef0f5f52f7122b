import { expect, it, vi } from 'vitest';
import { DataEventDispatcher } from '../../../foundation/contract/events';
import type { WindowType } from '../../../foundation/contract/windows';
import { osIntegrationSettings } from '../contract/os-integration-settings';
import { createTestStore } from '../shared/testing';
import { offerAutostart } from './offer-autostart';

it('offers to open a window every day until it does, or nobody wants to hear of it', async () => {
  const { store } = createTestStore();
  const open = new DataEventDispatcher<ReadonlyMap<WindowType, boolean>>();
  const publish = vi.fn();
  offerAutostart({ publish }, open, store);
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
