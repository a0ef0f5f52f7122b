import { afterEach, expect, it, vi } from 'vitest';
import { createTestStore } from '#features/settings/shared/testing';
import { HeadsetIntegrationImpl } from '#host/headsets/shared/headset-integration';
import { allowPluggedIn, startBrowserDrivers } from './browser-drivers';
import { allowedHeadsetDrivers, metHeadsetMakers } from './contract/allowed-drivers';

afterEach(() => vi.unstubAllGlobals());

it("asks a maker's program only for those who have such a headset, until they don't want it", async () => {
  const ask = vi.fn(() => Promise.reject(new TypeError('fetch failed')));
  vi.stubGlobal('fetch', ask);
  const { store } = createTestStore();
  const [allowed, met] = [store.dataEvent(allowedHeadsetDrivers), store.dataEvent(metHeadsetMakers)];
  const headsets = new HeadsetIntegrationImpl();
  startBrowserDrivers(headsets, allowed);
  const plugIn = (label: string) => allowPluggedIn([{ label }], allowed, met);

  await plugIn('Jabra Evolve 65');
  await vi.waitFor(() => expect(headsets.headsetList.value?.firstScanDone).toBe(true));
  expect(ask).not.toHaveBeenCalled();

  await plugIn('Headset (Poly Voyager Focus 2)');
  await vi.waitFor(() => expect(ask).toHaveBeenCalled());
  await allowed.set([]);
  ask.mockClear();
  await plugIn('Headset (Poly Voyager Focus 2)');
  expect(allowed.value).toEqual([]);
  expect(ask).not.toHaveBeenCalled();
  await headsets.destroy();
});
