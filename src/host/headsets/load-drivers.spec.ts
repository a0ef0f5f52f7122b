import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { type HeadsetFlags, loadHeadsetDrivers } from './load-drivers';
import { HeadsetIntegrationImpl } from './shared/headset-integration';

const { platform } = process;
const none: HeadsetFlags = {
  jabraHeadsetDriver: false,
  jabraDriverThread: false,
  polyHeadsetDriver: false,
  yealinkHeadsetDriver: false,
  yealinkDriverThread: false,
  snomHeadsetDriver: false,
  gigaSetHeadsetDriver: false,
};
const all = Object.fromEntries(Object.keys(none).map((name) => [name, true])) as unknown as HeadsetFlags;

beforeEach(() => vi.stubGlobal('fetch', () => Promise.reject(new TypeError('fetch failed'))));
afterEach(() => {
  vi.unstubAllGlobals();
  Object.defineProperty(process, 'platform', { value: platform });
});

// The libraries of the other makers are not installed here.
it.each<[NodeJS.Platform, HeadsetFlags, string[]]>([
  ['win32', none, []],
  ['win32', all, ['POLY', 'SNOM', 'GIGASET']],
  ['linux', all, ['POLY']],
  ['darwin', { ...none, gigaSetHeadsetDriver: true }, ['GIGASET']],
])('on %s, starts what is switched on and can work there', async (system, flags, expected) => {
  Object.defineProperty(process, 'platform', { value: system });
  const headsets = new HeadsetIntegrationImpl();
  const register = vi.spyOn(headsets, 'registerDriver');
  loadHeadsetDrivers(headsets, flags, 'App');
  expect(register.mock.calls.map(([name]) => name)).toEqual(expected);
  await headsets.destroy();
});
