import { expect, it, vi } from 'vitest';
import { DataEventDispatcher } from '#foundation/contract/events';
import { osIntegrationSettings } from '../contract/os-integration-settings';
import { createTestStore } from '../shared/testing';
import { tellHostOfSettings } from './host-settings';

it('tells the host everything at first, then each change together with the rest', async () => {
  const { store } = createTestStore();
  const answer = vi.fn(async () => true);
  const host = {
    updateHostSettings: vi.fn(),
    registerAsTelephonyHandler: answer,
    deregisterAsTelephonyHandler: vi.fn(async () => true),
    registerAsCustomSchemeHandler: vi.fn(async () => true),
    deregisterAsCustomSchemeHandler: vi.fn(async () => true),
  };
  const stop = tellHostOfSettings(host, store, new DataEventDispatcher(125));
  const settings = { zoomFactor: 1.25, openTqWindowOnOnline: true, tqWindowAlwaysOnTop: false };
  await vi.waitFor(() =>
    expect(host.updateHostSettings).toHaveBeenLastCalledWith(expect.objectContaining(settings)),
  );
  expect(answer).toHaveBeenCalledOnce();

  const [onTop, links] = [
    store.dataEvent(osIntegrationSettings.tqWindowAlwaysOnTop),
    store.dataEvent(osIntegrationSettings.telHandler),
  ];
  await onTop.set(true);
  await links.set(false);
  expect(host.updateHostSettings).toHaveBeenLastCalledWith(
    expect.objectContaining({ ...settings, tqWindowAlwaysOnTop: true }),
  );
  expect(host.deregisterAsTelephonyHandler).toHaveBeenCalledOnce();

  stop();
  const calls = host.updateHostSettings.mock.calls.length;
  await onTop.set(false);
  expect(host.updateHostSettings).toHaveBeenCalledTimes(calls);
});
